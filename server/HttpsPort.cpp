#include "server/HttpsPort.h"

#include <chrono>
#include <future>
#include <httplib.h>
#include <thread>

namespace standin {

namespace {

constexpr std::size_t longestRequest = 1 << 20;
// The end of the program waits for it.
constexpr int idleSeconds = 1;
constexpr int mostRequestsOfAConnection = 1000;

// Gives each connection a thread of its own, so that none waits for others that say nothing.
class Talks final : public httplib::TaskQueue {
public:
    // Some versions of the library ask whether there was room.
    using Answer = decltype(std::declval<httplib::TaskQueue&>().enqueue({}));

    Answer enqueue(std::function<void()> talk) override
    {
        using namespace std::chrono_literals;
        std::erase_if(talks_, [](const auto& each) { return each.wait_for(0s) == std::future_status::ready; });
        if (talks_.size() < mostTalks)
            talks_.push_back(std::async(std::launch::async, std::move(talk)));
        else
            talk();
        return Answer(true);
    }

    void shutdown() override { talks_.clear(); }

private:
    static constexpr std::size_t mostTalks = 1000;

    std::vector<std::future<void>> talks_;
};

HttpRequest toRequest(const httplib::Request& request)
{
    return {.url = request.target, .method = request.method, .headers{request.headers.begin(), request.headers.end()}};
}

void fill(httplib::Response& response, HttpReply reply)
{
    response.status = reply.status;
    response.body = std::move(reply.response);
    for (const auto& [name, value] : reply.responseHeaders)
        response.set_header(name.c_str(), value);
}

// The library's own choice lets two servers share a port without a word.
void reuseAddress(int descriptor)
{
    const int yes = 1;
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
}

} // namespace

struct HttpsPort::Listener {
    explicit Listener(const Options& options) : server(options.certificatePath.c_str(), options.keyPath.c_str()) {}

    httplib::SSLServer server;
    std::thread thread;
};

HttpsPort::HttpsPort(Options options) : listener_(std::make_unique<Listener>(options))
{
    httplib::Server& server = listener_->server;
    server.new_task_queue = [] { return new Talks; };
    server.set_socket_options(reuseAddress);
    // Without this every request waits 40 ms for an acknowledgement.
    server.set_tcp_nodelay(true);
    server.set_keep_alive_timeout(idleSeconds);
    server.set_keep_alive_max_count(mostRequestsOfAConnection);
    server.set_payload_max_length(longestRequest);

    const auto handle = std::move(options.handle);
    server.Get(".*", [handle](const httplib::Request& request, httplib::Response& response) {
        fill(response, handle(toRequest(request)));
    });
    // Through the content reader, since the library refuses a form above 8 KB that it has to read itself.
    server.Post(".*", [handle](const httplib::Request& received, httplib::Response& response,
                               const httplib::ContentReader& readContent) {
        HttpRequest request = toRequest(received);
        const auto append = [&](const char* bytes, std::size_t count) {
            return request.body.append(bytes, count).size() <= longestRequest;
        };
        if (!received.is_multipart_form_data() && readContent(append))
            fill(response, handle(request));
        else
            response.status = 400;
    });

    const char* address = options.address.c_str();
    const int port = options.port == 0                            ? server.bind_to_any_port(address)
                     : server.bind_to_port(address, options.port) ? options.port
                                                                  : -1;
    if (port < 0)
        return;
    port_ = port;
    listener_->thread = std::thread([&server] { server.listen_after_bind(); });
    // A server that is told to stop before it runs would run for ever.
    while (!server.is_running())
        std::this_thread::yield();
}

HttpsPort::~HttpsPort()
{
    listener_->server.stop();
    if (listener_->thread.joinable())
        listener_->thread.join();
}

} // namespace standin
