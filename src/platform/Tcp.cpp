/*
 * Gives non-blocking TCP connections and a listener on Linux sockets. No thread serves a
 * connection: calls to `state`, `send`, `hasDelivered` and `receive` each run `pump`, which pushes
 * connecting forward, then reads, then writes, so a socket that nobody asks stands still. Bytes
 * wait in `unsent_` and `unread_` between these calls. Only the name lookup runs on another
 * thread, and it hands over its result through a future. Nothing is locked, so each socket belongs
 * to one thread at a time.
 */
#include "platform/Tcp.h"

#include <cerrno>
#include <chrono>
#include <cstring>
#include <deque>
#include <future>
#include <linux/sockios.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// For each address, not for the host: three addresses that don't answer take 15 seconds.
constexpr auto connectTimeout = 5s;
// A peer that lets this much pile up has stopped reading.
constexpr std::size_t mostUnsent = 8 << 20;
// No more is read at a time, so that a flood can't hold up a frame.
constexpr std::size_t mostUnread = 256 << 10;
// A line that has died without a word is noticed within a minute: the other side is asked when it has been silent, and
// whatever is sent to it must be acknowledged in time.
constexpr int idleSecondsBeforeProbe = 15;
constexpr int secondsBetweenProbes = 5;
// On Linux this also decides when unanswered probes end the connection: a silent peer is probed
// after 15 and 20 seconds and given up after about 25.
constexpr int millisecondsToAcknowledge = 25'000;

struct Address {
    sockaddr_storage storage{};
    socklen_t size = sizeof storage;

    sockaddr* get() { return reinterpret_cast<sockaddr*>(&storage); }
};
using Addresses = std::deque<Address>;

Addresses lookUp(const std::string& host, int port, int flags)
{
    // Without the socket type each address would be listed once for every kind of socket.
    const addrinfo hints{.ai_flags = flags, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
        return {};
    Addresses addresses;
    for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
        addresses.push_back({.size = entry->ai_addrlen});
        std::memcpy(addresses.back().get(), entry->ai_addr, entry->ai_addrlen);
    }
    freeaddrinfo(found);
    return addresses;
}

// On a thread that nobody waits for: a name server can take many seconds.
std::future<Addresses> lookUpInBackground(const std::string& host, int port)
{
    // The task owns a copy of the host, since the caller's string may be gone before the lookup
    // ends. Unlike one from `std::async`, this future doesn't wait in its destructor, so a socket
    // can be dropped in the middle of a lookup.
    std::packaged_task task([host, port] { return lookUp(host, port, 0); });
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

int openDescriptor(const Address& address)
{
    return socket(address.storage.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
}

void setOption(int descriptor, int level, int option, int value = 1)
{
    setsockopt(descriptor, level, option, &value, sizeof value);
}

class TcpSocket final : public Socket {
public:
    explicit TcpSocket(int descriptor) : descriptor_(descriptor) { open(); }

    // A numeric address needs no name server and is parsed on the spot; anything else yields an
    // empty list here and goes to the background.
    TcpSocket(const std::string& host, int port) : addresses_(lookUp(host, port, AI_NUMERICHOST))
    {
        if (addresses_.empty())
            lookup_ = lookUpInBackground(host, port);
        pump();
    }

    // What still waits in `unsent_` is lost, so whoever needs it to arrive must first see
    // `hasDelivered` return true.
    ~TcpSocket() override { releaseDescriptor(); }

    State state() override
    {
        pump();
        return state_;
    }

    void send(std::string_view bytes) override
    {
        // Bytes sent while connecting are kept until the connection opens; after closing they are
        // dropped.
        if (state_ != State::Closed)
            unsent_ += bytes;
        pump();
    }

    bool hasDelivered() override
    {
        pump();
        return state_ == State::Closed ? hasDelivered_ : isAllAcknowledged();
    }

    std::string receive() override
    {
        // Closing leaves `unread_` alone, so the peer's last bytes can still be fetched once the
        // state is Closed.
        pump();
        return std::exchange(unread_, {});
    }

    std::string error() const override { return error_; }

private:
    void pump()
    {
        if (state_ == State::Connecting)
            goOnConnecting();
        read();
        write();
    }

    // Tries the host's addresses one after the other.
    void goOnConnecting()
    {
        if (lookup_.valid()) {
            if (lookup_.wait_for(0s) != std::future_status::ready)
                return;
            // `get` leaves the future invalid, so this branch is passed only once.
            addresses_ = lookup_.get();
        }
        // An open descriptor means that an attempt is under way. A failed one is released, which
        // makes the next round take the next address; the last failure's text remains for `close`.
        while (descriptor_ >= 0 || !addresses_.empty()) {
            const int result = descriptor_ >= 0 ? connectResult() : connectToNext();
            if (result == EINPROGRESS)
                return;
            if (result == 0)
                return open();
            error_ = std::strerror(result);
            releaseDescriptor();
        }
        close(error_.empty() ? "host not found" : error_);
    }

    int connectToNext()
    {
        Address address = addresses_.front();
        addresses_.pop_front();
        deadline_ = Clock::now() + connectTimeout;
        descriptor_ = openDescriptor(address);
        return descriptor_ >= 0 && connect(descriptor_, address.get(), address.size) == 0 ? 0 : errno;
    }

    int connectResult() const
    {
        pollfd watched{.fd = descriptor_, .events = POLLOUT};
        // The socket becomes writable when the attempt ends, whether well or badly; SO_ERROR then
        // tells which, with 0 for success.
        if (poll(&watched, 1, 0) <= 0)
            return Clock::now() < deadline_ ? EINPROGRESS : ETIMEDOUT;
        int result = 0;
        socklen_t size = sizeof result;
        return getsockopt(descriptor_, SOL_SOCKET, SO_ERROR, &result, &size) == 0 ? result : errno;
    }

    void open()
    {
        state_ = State::Open;
        error_.clear();
        setOption(descriptor_, IPPROTO_TCP, TCP_NODELAY);
        setOption(descriptor_, SOL_SOCKET, SO_KEEPALIVE);
        setOption(descriptor_, IPPROTO_TCP, TCP_KEEPIDLE, idleSecondsBeforeProbe);
        setOption(descriptor_, IPPROTO_TCP, TCP_KEEPINTVL, secondsBetweenProbes);
        setOption(descriptor_, IPPROTO_TCP, TCP_USER_TIMEOUT, millisecondsToAcknowledge);
    }

    void read()
    {
        // The limit is checked before each read, so `unread_` can exceed it by just under one
        // buffer. The rest stays in the kernel, where TCP slows the sender down.
        while (state_ == State::Open && unread_.size() < mostUnread) {
            char bytes[16384];
            const auto count = recv(descriptor_, bytes, sizeof bytes, 0);
            if (count == 0)
                return close("closed");
            if (count < 0)
                return closeUnlessBusy();
            unread_.append(bytes, count);
        }
    }

    void write()
    {
        if (unsent_.size() > mostUnsent)
            close("the other side has stopped reading");
        while (state_ == State::Open && !unsent_.empty()) {
            // Without MSG_NOSIGNAL, writing to a connection that the peer has closed would raise
            // SIGPIPE and end the process. The kernel may take only a part; the remainder stays
            // queued.
            const auto count = ::send(descriptor_, unsent_.data(), unsent_.size(), MSG_NOSIGNAL);
            if (count < 0)
                return closeUnlessBusy();
            unsent_.erase(0, count);
        }
    }

    bool isAllAcknowledged() const
    {
        // SIOCOUTQ counts the bytes in the kernel's queue that the peer hasn't acknowledged.
        int unacknowledged = 0;
        return unsent_.empty() && ioctl(descriptor_, SIOCOUTQ, &unacknowledged) == 0 && unacknowledged == 0;
    }

    void closeUnlessBusy()
    {
        // EAGAIN means nothing to read or no room to write; the state stays Open and the next
        // `pump` tries again.
        if (errno != EAGAIN && errno != EINTR)
            close(std::strerror(errno));
    }

    void close(std::string reason)
    {
        state_ = State::Closed;
        error_ = std::move(reason);
        // Must come before the next two steps: the answer depends on `unsent_` and on a descriptor
        // that is still open.
        hasDelivered_ = isAllAcknowledged();
        unsent_.clear();
        releaseDescriptor();
    }

    void releaseDescriptor()
    {
        if (descriptor_ >= 0)
            ::close(std::exchange(descriptor_, -1));
    }

    int descriptor_ = -1;
    // Moves only forward, from Connecting to Open to Closed; an accepted socket is Open from the
    // start.
    State state_ = State::Connecting;
    std::future<Addresses> lookup_;
    Addresses addresses_;
    Clock::time_point deadline_;
    std::string unsent_;
    bool hasDelivered_ = false;
    std::string unread_;
    std::string error_;
};

} // namespace

std::unique_ptr<Socket> connectTcp(const std::string& host, int port)
{
    return std::make_unique<TcpSocket>(host, port);
}

// The address must be numeric, so no name server is waited for. `port_` is set only if every step
// succeeds; for port 0, `getsockname` reveals which one the system chose.
TcpListener::TcpListener(const std::string& address, int port)
{
    Addresses addresses = lookUp(address, port, AI_NUMERICHOST);
    if (addresses.empty())
        return;
    Address& own = addresses.front();
    descriptor_ = openDescriptor(own);
    // Or a server that is started again finds its port blocked for a minute.
    setOption(descriptor_, SOL_SOCKET, SO_REUSEADDR);
    char service[NI_MAXSERV];
    if (bind(descriptor_, own.get(), own.size) == 0 && listen(descriptor_, SOMAXCONN) == 0 &&
        getsockname(descriptor_, own.get(), &own.size) == 0 &&
        getnameinfo(own.get(), own.size, nullptr, 0, service, sizeof service, NI_NUMERICSERV) == 0)
        port_ = std::atoi(service);
}

TcpListener::~TcpListener()
{
    if (descriptor_ >= 0)
        close(descriptor_);
}

std::unique_ptr<Socket> TcpListener::accept()
{
    // On Linux an accepted socket doesn't inherit the listener's non-blocking mode, and without it
    // `recv` would stall the caller.
    const int descriptor = accept4(descriptor_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    return descriptor >= 0 ? std::make_unique<TcpSocket>(descriptor) : nullptr;
}
