#include "platform/SystemTransport.h"

#include "base/Log.h"
#include "base/Shield.h"
#include "base/Url.h"
#include "platform/Folders.h"
#include "platform/Tcp.h"

#include <algorithm>
#include <chrono>
#include <curl/curl.h>

namespace {

constexpr long mostConnectionsToAHost = 8;
constexpr std::size_t longestReply = 16 << 20;
constexpr std::chrono::milliseconds longestFarewell{1500};

// A list of texts in curl's form.
class TextList {
public:
    TextList() = default;
    TextList(const TextList&) = delete;
    TextList& operator=(const TextList&) = delete;
    ~TextList() { curl_slist_free_all(list_); }

    // curl copies the text, so a temporary may be passed. A handle only points to the list, which
    // therefore has to live as long as the transfer.
    void add(const std::string& text) { list_ = curl_slist_append(list_, text.c_str()); }
    curl_slist* get() const { return list_; }

private:
    curl_slist* list_ = nullptr;
};

// One request on its way.
class Transfer {
public:
    Transfer(HttpRequest request, const StandInSettings& standIn, std::function<void(const HttpReply&)> onReply)
        : request_(std::move(request)), host_(Url::parse(request_.url).host), onReply_(std::move(onReply))
    {
        set(CURLOPT_URL, request_.url.c_str());
#if CURL_AT_LEAST_VERSION(7, 85, 0)
        set(CURLOPT_PROTOCOLS_STR, "http,https");
#else
        set(CURLOPT_PROTOCOLS, long(CURLPROTO_HTTP | CURLPROTO_HTTPS));
#endif
        set(CURLOPT_TIMEOUT_MS, long(request_.timeout));
        set(CURLOPT_WRITEFUNCTION, takeBody);
        set(CURLOPT_WRITEDATA, &reply_);
        set(CURLOPT_HEADERFUNCTION, takeHeader);
        set(CURLOPT_HEADERDATA, &reply_);
        set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
        set(CURLOPT_PREREQFUNCTION, allowSending);
        set(CURLOPT_PREREQDATA, this);
        // A kept connection may have died unnoticed, and then nobody could tell whether the request has arrived.
        set(CURLOPT_FRESH_CONNECT, long(!request_.mayArriveTwice()));

        // A GET is what curl does unasked. The body is handed over by address, not copied, and
        // with its length, since it may hold zero bytes.
        if (request_.method != "GET") {
            set(CURLOPT_CUSTOMREQUEST, request_.method.c_str());
            set(CURLOPT_POSTFIELDSIZE, long(request_.body.size()));
            set(CURLOPT_POSTFIELDS, request_.body.data());
        }
        for (const auto& [name, value] : request_.headers)
            headers_.add(name + ": " + value);
        // Or curl asks for leave before it sends a long body, and waits a second for it.
        headers_.add("Expect:");
        set(CURLOPT_HTTPHEADER, headers_.get());

        if (standIn.plays(host_))
            directTo(standIn);
    }

    CURL* handle() const
    {
        return handle_.get();
    }

    bool isDownload() const
    {
        return request_.method == "GET";
    }

    void finish(CURLcode result)
    {
        // A reply that breaks off in the middle has both a status and an error, so the two are
        // kept apart. hasNeverLeft tells a failure before the first sending from one after it.
        long status = 0;
        curl_easy_getinfo(handle(), CURLINFO_RESPONSE_CODE, &status);
        reply_.status = status > 0 ? int(status) : HttpReply::noReply;
        reply_.isError = result != CURLE_OK;
        reply_.hasNeverLeft = !hasLeft_;
        if (reply_.isError)
            log1("No whole reply from", host_, curl_easy_strerror(result));
        shield([this] { onReply_(reply_); });
    }

private:
    void set(CURLoption option, auto value)
    {
        // curl reads the value as the type that the option calls for, so whole numbers have to
        // come as long.
        curl_easy_setopt(handle(), option, value);
    }

    void directTo(const StandInSettings& standIn)
    {
        // With no host or port named in front, the rule fits every connection. The request still
        // carries the URL's own host name.
        addressMap_.add("::" + standIn.address + ":");
        set(CURLOPT_CONNECT_TO, addressMap_.get());
        set(CURLOPT_PROXY, "");
        set(CURLOPT_CAINFO, standInCertificate(standIn).c_str());
        set(CURLOPT_CAPATH, nullptr);
    }

    // curl asks before each sending. It sends again by itself when a connection that others have used too breaks, and
    // with HTTP/2 that may even be a fresh one.
    static int allowSending(void* transfer, char*, char*, int, int)
    {
        Transfer& self = *static_cast<Transfer*>(transfer);
        const bool isRepeat = std::exchange(self.hasLeft_, true);
        // The first call finds hasLeft_ false and lets the request out. A second one means a
        // repeat, which is stopped unless the request may arrive twice; the transfer then ends
        // with an error and hasNeverLeft false.
        return isRepeat && !self.request_.mayArriveTwice() ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
    }

    static std::size_t takeBody(char* bytes, std::size_t, std::size_t count, void* reply)
    {
        std::string& body = static_cast<HttpReply*>(reply)->response;
        body.append(bytes, count);
        // Taking less than was offered makes curl end the transfer with an error. The limit is 16
        // << 20, or 16,777,216 bytes.
        return body.size() <= longestReply ? count : 0;
    }

    static std::size_t takeHeader(char* bytes, std::size_t, std::size_t count, void* reply)
    {
        const std::string_view line(bytes, count);
        // Only the first colon splits, so a value may hold more of them. Lines without one, such
        // as the blank one at the end, are passed over, and a name that comes twice is kept twice.
        if (const auto colon = line.find(':'); colon != line.npos)
            static_cast<HttpReply*>(reply)->responseHeaders.emplace_back(line.substr(0, colon),
                                                                         trimmed(line.substr(colon + 1)));
        return count;
    }

    HttpRequest request_;
    std::string host_;
    std::function<void(const HttpReply&)> onReply_;
    bool hasLeft_ = false;
    HttpReply reply_;
    TextList headers_;
    TextList addressMap_;
    // Declared last and so destroyed first: curl has to let go of the body, the reply and the
    // lists before they are freed.
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle_{curl_easy_init(), curl_easy_cleanup};
};

class SystemTransport final : public Transport {
public:
    explicit SystemTransport(StandInSettings standIn) : standIn_(std::move(standIn))
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_ = curl_multi_init();
        curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, mostConnectionsToAHost);
    }

    ~SystemTransport() override
    {
        sendLastRequests();
        // The transfers have to go before curl is cleaned up. Left to the map's own destructor,
        // they would go after it.
        while (!transfers_.empty())
            take(transfers_.begin()->first);
        curl_multi_cleanup(multi_);
        curl_global_cleanup();
    }

    void request(HttpRequest request, std::function<void(const HttpReply&)> onReply) override
    {
        auto transfer = std::make_unique<Transfer>(std::move(request), standIn_, std::move(onReply));
        CURL* handle = transfer->handle();
        transfers_[handle] = std::move(transfer);
        curl_multi_add_handle(multi_, handle);
    }

    std::unique_ptr<Socket> connect(const std::string& host, int port) override
    {
        return connectTcp(standIn_.plays(host) ? standIn_.address : host, port);
    }

    void poll() override
    {
        if (transfers_.empty())
            return;
        int count = 0;
        curl_multi_perform(multi_, &count);
        while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
            // The message goes with its handle.
            const CURLcode result = message->data.result;
            // The transfer is out of the map before its callback runs, so the callback may start a
            // new request.
            take(message->easy_handle)->finish(result);
        }
    }

private:
    // What the game has posted in its last frame hasn't even a connection yet. Nobody hears the replies.
    void sendLastRequests()
    {
        const auto isPosting = [](const auto& entry) { return !entry.second->isDownload(); };
        const auto end = std::chrono::steady_clock::now() + longestFarewell;
        while (std::ranges::any_of(transfers_, isPosting) && std::chrono::steady_clock::now() < end) {
            int count = 0;
            // Waits up to 10 milliseconds for something to happen, so that the loop doesn't spin.
            curl_multi_poll(multi_, nullptr, 0, 10, nullptr);
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count))
                take(message->easy_handle);
        }
    }

    std::unique_ptr<Transfer> take(CURL* handle)
    {
        curl_multi_remove_handle(multi_, handle);
        // The handle has to be in the map, for an empty node has no value to give.
        return std::move(transfers_.extract(handle).mapped());
    }

    StandInSettings standIn_;
    CURLM* multi_ = nullptr;
    std::map<CURL*, std::unique_ptr<Transfer>> transfers_;
};

} // namespace

std::unique_ptr<Transport> makeSystemTransport(StandInSettings standIn)
{
    return std::make_unique<SystemTransport>(std::move(standIn));
}
