/*
 * Runs the game server as one process with two ports: https for the game's requests, and a plain
 * TCP port for the hub. main reads the arguments and sets up signals, and serve takes the folder's
 * lock, opens the database and the ports, writes the ports down for the windows, and loops until
 * it is told to end or left alone. Requests and the loop share one Server, and a mutex lets only
 * one of them at it at a time.
 */
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Url.h"
#include "platform/Folders.h"
#include "platform/Tcp.h"
#include "server/Certificate.h"
#include "server/DataFolder.h"
#include "server/HttpsPort.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <mutex>
#include <span>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

using namespace standin;

namespace {

constexpr const char* usage = R"(usage: grovanta-server [--data FOLDER] [--port N] [--hub-port N] [--ends-with-windows]
                       [--no-others] [--no-tutorial]

The stand-in for Grovanta's game server and hub. Without a port it takes that of the last time, or else that of the build
settings, or any other if both are taken, as port 0 does. It prints one line that begins with "ready" once it listens,
and runs until it is told to end. With --ends-with-windows it also ends as soon as no window of ./play is open, and then
has its log in its folder. --no-others makes no computer players, and keeps still those that are there. With
--no-tutorial new players have had the tutorial, and begin at level 5.
)";

// A message for the hub may wait this long for the next round.
constexpr std::chrono::milliseconds hubPause{10};
// A client names its channels at once. Whoever doesn't only takes up a place.
constexpr std::chrono::seconds longestSilence{10};
constexpr int highestPort = 65535;

// A signal handler may set this type without a lock, and volatile makes the loop read it afresh
// each time.
volatile std::sig_atomic_t isToldToEnd = false;

struct Arguments {
    BuildSettings settings;
    std::optional<int> port;
    std::optional<int> hubPort;
    bool endsWithWindows = false;
    bool hasOthers = true;
    Newcomers newcomers = Newcomers::Beginners;
};

bool isPort(const Json& word)
{
    // A word that is no number falls back to -1 and fails, and so does 70000. 0 passes, and leaves
    // the choice to the system.
    return word.integer(-1) >= 0 && word.integer() <= highestPort;
}

std::optional<Arguments> readArguments(std::span<char*> words)
{
    Arguments arguments{BuildSettings::load()};
    // The three plain flags come first. Any other option moves on to the next word for its value,
    // so "--port" at the end is an error, like an unknown option. If one is repeated, the last
    // counts.
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string_view option = *word;
        if (option == "--ends-with-windows")
            arguments.endsWithWindows = true;
        else if (option == "--no-others")
            arguments.hasOthers = false;
        else if (option == "--no-tutorial")
            arguments.newcomers = Newcomers::Graduates;
        else if (++word == words.end())
            return {};
        else if (option == "--data")
            arguments.settings.standIn.folder = *word;
        else if (option == "--port" && isPort(*word))
            arguments.port = Json(*word).integer();
        else if (option == "--hub-port" && isPort(*word))
            arguments.hubPort = Json(*word).integer();
        else
            return {};
    }
    return arguments;
}

std::set<std::string> hostsToPlay(const BuildSettings& settings)
{
    // A set, because several server types may name the same host.
    std::set<std::string> hosts;
    for (const auto& [type, addresses] : settings.servers)
        if (settings.standIn.plays(addresses.apiHost))
            hosts.insert(addresses.apiHost);
    if (const std::string sibche = Url::parse(settings.service("sibcheBaseUrl")).host; settings.standIn.plays(sibche))
        hosts.insert(sibche);
    return hosts;
}

int fail(const std::string& reason)
{
    std::fprintf(stderr, "grovanta-server: %s\n", reason.c_str());
    return 1;
}

// Windows that are still open know only the last server's port. Another program may have that by now or the usual one,
// or the server of somebody else who is logged in.
int choosePort(const std::optional<int>& asked, const std::string& address, const Json& last, int usual)
{
    // A port that was asked for isn't tried here. If it is taken, serve fails instead of quietly
    // using another.
    if (asked)
        return *asked;
    // Each try opens a listener and closes it again at once, so that the caller can open the port
    // itself. Without a port from the last time, the usual one stands in both places.
    for (const int port : {last.integer(usual), usual})
        if (TcpListener(address, port).port())
            return port;
    return 0;
}

int failForPort(int port)
{
    return fail(concat("port ", port, " is taken. Is the server running already?"));
}

// Until now whoever has started the server could read what it said. Later he and his terminal may be gone.
void logInto(const std::string& path)
{
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC, S_IRUSR | S_IWUSR);
    // From here on whatever is written to stderr goes to the file. The descriptor it was opened
    // with is then no longer needed.
    dup2(file, STDERR_FILENO);
    close(file);
}

// Carries bytes between the clients' sockets and their lines to the hub.
class HubPort {
public:
    // Keeps only references, so the listener and the hub have to outlive it.
    HubPort(TcpListener& listener, Hub& hub) : listener_(listener), hub_(hub) {}

    // One round: let in new clients, pass on what they sent, drop those who are done, and send the
    // others what the hub has for them.
    void pump()
    {
        const auto now = std::chrono::steady_clock::now();
        while (auto socket = listener_.accept())
            clients_.push_back({std::move(socket), hub_.connect(), now + longestSilence});
        // The test also does the reading, which works because erase_if asks it exactly once for
        // each client. The state is read before the bytes: the other way round, a client that
        // wrote and closed in between would be dropped with its last words unread.
        std::erase_if(clients_, [&](const Client& client) {
            // A client's last words count too.
            const bool hasLeft = client.socket->state() == Socket::State::Closed;
            hub_.receive(*client.line, client.socket->receive());
            // The limit runs from the moment of connecting, and ends with the first channel.
            const bool isSilent = client.line->hasNoChannel() && client.mustSpeakBy < now;
            return hasLeft || isSilent || !client.line->isWelcome;
        });
        // Taking the output leaves the line empty, so nothing is sent twice.
        for (const Client& client : clients_)
            client.socket->send(std::exchange(client.line->output, {}));
    }

private:
    struct Client {
        std::unique_ptr<Socket> socket;
        std::shared_ptr<Hub::Line> line;
        std::chrono::steady_clock::time_point mustSpeakBy;
    };

    TcpListener& listener_;
    Hub& hub_;
    std::vector<Client> clients_;
};

int serve(const Arguments& arguments)
{
    BuildSettings settings = arguments.settings;
    const ServerAddresses& usual = settings.servers[settings.serverType];
    const std::string& address = settings.standIn.address;
    const std::string folder = standInFolder(settings.standIn);
    const std::string certificatePath = standInCertificate(settings.standIn);
    const std::string keyPath = folder + "key.pem";

    const std::set<std::string> hosts = hostsToPlay(settings);
    if (hosts.empty())
        return fail("the build settings name no host for the stand-in to play");
    // In this order, so that a window that waits for the first finds the second, and the ports, free.
    FileLock windows = FileLock::ofWindows(settings.standIn);
    FileLock running = FileLock::ofServer(settings.standIn);
    if (!running.tryToTake(FileLock::Kind::sole))
        return fail("can't have " + folder + " to itself. Is the server running already?");
    // The ports that an earlier run wrote down, for choosePort.
    const Json last = readJsonFile(settingsOfWindows(settings.standIn))["servers"][settings.serverType];
    const int hubPort = choosePort(arguments.hubPort, address, last["hubPort"], usual.hubPort);
    TcpListener hubListener(address, hubPort);
    if (!hubListener.port())
        return failForPort(hubPort);
    if (!provideCertificate(certificatePath, keyPath, hosts))
        return fail("can't write a certificate to " + folder);

    Server server(optionsForThisMachine(settings));
    server.welcome(arguments.newcomers);
    // Without others an empty action is performed, which still shows whether the database can be
    // used.
    if (!(arguments.hasOthers ? server.populate(Others::Active) : server.perform([](Call&) {})))
        return fail("can't use the database in " + folder);
    // What has come due since the last time may take long, and no window is to wait for its answers meanwhile.
    server.tick();

    // Declared before the https port, like the server, so that both are still there when the port
    // is closed on the way out.
    std::mutex turn;
    const int port = choosePort(arguments.port, address, last["apiPort"], usual.apiPort);
    const HttpsPort https({address, port, certificatePath, keyPath, [&](const HttpRequest& request) {
                               const std::lock_guard lock(turn);
                               return server.handle(request);
                           }});
    if (!https.port())
        return failForPort(port);
    // Asks the listeners for their ports, since 0 may have been chosen. This is also what the next
    // start reads as the last ports.
    const std::string found = Json::from(withPorts(settings, *https.port(), *hubListener.port())).dump();
    if (!writeFile(settingsOfWindows(settings.standIn), found))
        return fail("can't write to " + folder);
    if (arguments.endsWithWindows)
        logInto(folder + "server.log");

    std::printf("ready: https %d, hub %d, data in %s\n", *https.port(), *hubListener.port(), folder.c_str());
    // Into a pipe the line would otherwise stay in the buffer, and whoever waits for "ready" would
    // go on waiting.
    std::fflush(stdout);

    HubPort hub(hubListener, server.hub());
    // The lock can be had alone only when no window holds it. Without the option it isn't even
    // tried.
    const auto isLeftAlone = [&] { return arguments.endsWithWindows && windows.tryToTake(FileLock::Kind::sole); };
    while (!isToldToEnd && !isLeftAlone()) {
        // Sleeps before taking the lock, so that requests get their turn.
        std::this_thread::sleep_for(hubPause);
        const std::lock_guard lock(turn);
        server.tick();
        hub.pump();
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
    // Writing to a client that has gone would otherwise end the whole server. Now the write just
    // fails.
    std::signal(SIGPIPE, SIG_IGN);
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        std::signal(signal, [](int) { isToldToEnd = true; });
    return serve(*arguments);
}
