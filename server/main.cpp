#include "base/Strings.h"
#include "platform/Device.h"
#include "platform/Folders.h"
#include "platform/Tcp.h"
#include "server/Certificate.h"
#include "server/HttpsPort.h"
#include "server/Server.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <mutex>
#include <random>
#include <span>
#include <sys/stat.h>
#include <thread>

using namespace standin;

namespace {

constexpr const char* usage = R"(usage: grovanta-server [--data FOLDER] [--port N] [--hub-port N]

The stand-in for Grovanta's game server and hub. What is not given comes from the build settings; port 0 takes any
that is free. It prints one line that begins with "ready" once it listens, and runs until it is told to end.
)";

constexpr std::chrono::milliseconds hubPause{10};
constexpr int highestPort = 65535;

volatile std::sig_atomic_t isToldToEnd = false;

struct Arguments {
    BuildSettings settings;
    int port = 0;
    int hubPort = 0;
};

std::optional<Arguments> readArguments(std::span<char*> words)
{
    Arguments arguments{BuildSettings::load()};
    const ServerAddresses& addresses = arguments.settings.servers[arguments.settings.serverType];
    arguments.port = addresses.apiPort;
    arguments.hubPort = addresses.hubPort;

    for (; words.size() >= 2; words = words.subspan(2)) {
        const std::string_view option = words[0];
        const int number = Json(words[1]).integer(-1);
        const bool isPort = number >= 0 && number <= highestPort;
        if (option == "--data")
            arguments.settings.standIn.folder = words[1];
        else if (option == "--port" && isPort)
            arguments.port = number;
        else if (option == "--hub-port" && isPort)
            arguments.hubPort = number;
        else
            return {};
    }
    return words.empty() ? std::optional(arguments) : std::nullopt;
}

std::set<std::string> hostsToPlay(const BuildSettings& settings)
{
    std::set<std::string> hosts;
    for (const auto& [type, addresses] : settings.servers)
        if (settings.standIn.plays(addresses.apiHost))
            hosts.insert(addresses.apiHost);
    return hosts;
}

int fail(const std::string& reason)
{
    std::fprintf(stderr, "grovanta-server: %s\n", reason.c_str());
    return 1;
}

int failForPort(int port)
{
    return fail(concat("port ", port, " is taken. Is the server running already?"));
}

// Carries bytes between the clients' sockets and their lines to the hub.
class HubPort {
public:
    HubPort(TcpListener& listener, Hub& hub) : listener_(listener), hub_(hub) {}

    void pump()
    {
        while (auto socket = listener_.accept())
            clients_.push_back({std::move(socket), hub_.connect()});
        std::erase_if(clients_, [this](const Client& client) {
            // A client's last words count too.
            const bool hasLeft = client.socket->state() == Socket::State::Closed;
            hub_.receive(*client.line, client.socket->receive());
            return hasLeft;
        });
        for (const Client& client : clients_)
            client.socket->send(std::exchange(client.line->output, {}));
    }

private:
    struct Client {
        std::unique_ptr<Socket> socket;
        std::shared_ptr<Hub::Line> line;
    };

    TcpListener& listener_;
    Hub& hub_;
    std::vector<Client> clients_;
};

int serve(const Arguments& arguments)
{
    const BuildSettings& settings = arguments.settings;
    const std::string& address = settings.standIn.address;
    const std::string folder = standInFolder(settings.standIn);
    const std::string certificatePath = standInCertificate(settings.standIn);
    const std::string keyPath = folder + "key.pem";

    const std::set<std::string> hosts = hostsToPlay(settings);
    if (hosts.empty())
        return fail("the build settings name no host for the stand-in to play");
    TcpListener hubListener(address, arguments.hubPort);
    if (!hubListener.port())
        return failForPort(arguments.hubPort);
    if (!provideCertificate(certificatePath, keyPath, hosts))
        return fail("can't write a certificate to " + folder);

    Server server({.settings = settings,
                   .clock = [] { return Seconds(std::time(nullptr)); },
                   .random = Random(std::random_device()()),
                   .databasePath = folder + "server.sqlite",
                   .utcOffset = minutesEastOfUtc()});
    if (!server.populate(Others::Active))
        return fail("can't use the database in " + folder);

    std::mutex turn;
    const HttpsPort https({address, arguments.port, certificatePath, keyPath, [&](const HttpRequest& request) {
                               const std::lock_guard lock(turn);
                               return server.handle(request);
                           }});
    if (!https.port())
        return failForPort(arguments.port);

    std::printf("ready: https %d, hub %d, data in %s\n", *https.port(), *hubListener.port(), folder.c_str());
    std::fflush(stdout);

    HubPort hubPort(hubListener, server.hub());
    while (!isToldToEnd) {
        std::this_thread::sleep_for(hubPause);
        const std::lock_guard lock(turn);
        server.tick();
        hubPort.pump();
    }
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    const auto arguments = readArguments({argv + 1, argv + argc});
    if (!arguments) {
        std::fputs(usage, stderr);
        return 2;
    }
    // The database holds what players have told the game about themselves.
    umask(S_IRWXG | S_IRWXO);
    std::signal(SIGPIPE, SIG_IGN);
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        std::signal(signal, [](int) { isToldToEnd = true; });
    return serve(*arguments);
}
