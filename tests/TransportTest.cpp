/*
 * Tries the system's transport and sockets over real local connections, against either a whole
 * server program or a bare listener that the test answers by hand. Nothing here runs by itself:
 * fetch polls the transport until the reply arrives and gives the test's own server side a turn in
 * each round. The checks centre on how a failure is told, since hasNeverLeft and isRepeatable
 * decide whether a request may be sent twice.
 */
#include "base/Strings.h"
#include "core/Envelope.h"
#include "core/ErrorCode.h"
#include "core/Failure.h"
#include "platform/SystemTransport.h"
#include "platform/Tcp.h"
#include "tests/RealServer.h"

#include <gtest/gtest.h>

namespace {

// The side that answers must run as meanwhile, or the request would wait for it in vain. If no
// reply comes in time, value() throws and ends the test.
HttpReply fetch(
    Transport& transport, HttpRequest request, const std::function<void()>& meanwhile = [] {})
{
    std::optional<HttpReply> result;
    transport.request(std::move(request), [&](const HttpReply& reply) { result = reply; });
    EXPECT_TRUE(eventually([&] {
        meanwhile();
        transport.poll();
        return result.has_value();
    }));
    return result.value();
}

std::string addressOf(const RealServer& server, const std::string& host = "home.grovanta.test")
{
    return concat("https://", host, ':', server.port(), "/nothing");
}

} // namespace

TEST(Transport, TrustsTheStandInOnlyByItsOwnCertificateAndOnlyForItsHosts)
{
    const RealServer server;
    // A second server of the same kind with a certificate of its own; the transport is given just
    // the first one's settings.
    const RealServer impostor;
    const auto transport = makeSystemTransport(server.settings().standIn);

    // A proxy that would lead nowhere: the fetch succeeds only if the transport ignores this
    // variable. It holds for the whole process, so it is removed right afterwards.
    setenv("https_proxy", "http://127.0.0.1:9", 1);
    const HttpReply reply = fetch(*transport, {addressOf(server)});
    unsetenv("https_proxy");
    // A 404 is still a reply, so it isn't an error of the transport.
    EXPECT_FALSE(reply.isError);
    EXPECT_EQ(reply.status, 404);
    EXPECT_EQ(headerValues(reply.responseHeaders, "content-type"), std::vector<std::string>{"text/plain"});

    // In turn: the right host with the wrong certificate, two hosts that aren't covered although
    // the server is the right one, and a scheme that isn't HTTP. All must fail before the request
    // is sent.
    for (const std::string& url : {addressOf(impostor), addressOf(server, "other.grovanta.test"),
                                   addressOf(server, "127.0.0.1"), std::string("file:///etc/passwd")}) {
        const HttpReply refused = fetch(*transport, {url});
        EXPECT_TRUE(refused.isError) << url;
        EXPECT_EQ(refused.status, HttpReply::noReply) << url;
        EXPECT_TRUE(refused.hasNeverLeft) << url;
    }
}

TEST(Transport, TellsAReplyCutInHalfFromNoReply)
{
    // Port 0 lets the system pick a free one, so tests can run side by side.
    TcpListener listener("127.0.0.1", 0);
    const std::string url = concat("http://home.grovanta.test:", *listener.port(), "/");
    const auto transport = makeSystemTransport(BuildSettings::load().standIn);

    std::unique_ptr<Socket> peer;
    const HttpReply half = fetch(*transport, {url}, [&] {
        if (!peer)
            peer = listener.accept();
        // The exchange leaves the socket in a temporary, which closes it at the end of the
        // statement. The client gets 5 of the 10 promised bytes and then the end.
        if (peer && !peer->receive().empty())
            std::exchange(peer, nullptr)->send("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\n12345");
    });
    EXPECT_TRUE(half.isError);
    EXPECT_EQ(half.status, 200);

    // Nobody accepts this time, but the system completes the connection on the listener's behalf.
    // The request may thus be on its way, and the transport must not claim that it never left.
    const HttpReply none = fetch(*transport, {.url = url, .timeout = 500});
    EXPECT_TRUE(none.isError);
    EXPECT_EQ(none.status, HttpReply::noReply);
    EXPECT_FALSE(none.hasNeverLeft);
}

TEST(Transport, OnlyWhatIsRepeatableTakesAKeptConnectionAndIsSentAgainWhenThatBreaks)
{
    TcpListener listener("127.0.0.1", 0);
    const std::string url = concat("http://home.grovanta.test:", *listener.port(), "/");
    const auto transport = makeSystemTransport(BuildSettings::load().standIn);

    // A closed connection leaves an empty slot, so the numbers in heard stay valid.
    std::vector<std::unique_ptr<Socket>> peers;
    // The number of the connection on which each request has come.
    std::vector<std::size_t> heard;
    bool hangsUp = false;
    const auto serve = [&] {
        while (auto peer = listener.accept())
            peers.push_back(std::move(peer));
        for (std::size_t i = 0; i < peers.size(); ++i) {
            if (!peers[i] || !peers[i]->receive().starts_with("POST"))
                continue;
            heard.push_back(i);
            // Hangs up on one request after reading it, then goes back to answering.
            if (std::exchange(hangsUp, false))
                peers[i].reset();
            else
                peers[i]->send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        }
    };
    const HttpRequest reading{.url = url, .method = "POST", .isRepeatable = true};

    EXPECT_TRUE(fetch(*transport, reading, serve).isOk());
    hangsUp = true;
    EXPECT_TRUE(fetch(*transport, reading, serve).isOk());
    // The first two requests share connection 0. It breaks on the second, which is sent again on
    // connection 1.
    EXPECT_EQ(std::exchange(heard, {}), (std::vector<std::size_t>{0, 0, 1}));

    hangsUp = true;
    // Not repeatable, so it leaves the kept connection 1 alone and opens number 2. When that
    // breaks, the request isn't sent again, as the server may have acted on it.
    const HttpReply lost = fetch(*transport, {.url = url, .method = "POST"}, serve);
    EXPECT_TRUE(lost.isError);
    EXPECT_FALSE(lost.hasNeverLeft);
    EXPECT_EQ(heard, std::vector<std::size_t>{2});
}

TEST(Transport, WhatIsPostedInTheLastFrameStillGoesOut)
{
    TcpListener listener("127.0.0.1", 0);
    const std::string url = concat("http://home.grovanta.test:", *listener.port(), "/");
    // The transport is a temporary and is destroyed at the end of this statement, without a single
    // poll. Its destructor has to get the request out, and the callback must not run.
    makeSystemTransport(BuildSettings::load().standIn)
        ->request({.url = url, .method = "POST", .body = "farewell"}, [](const HttpReply&) { ADD_FAILURE(); });

    // Accepted without waiting: connection and body must have arrived by the time the transport is
    // gone.
    const auto peer = listener.accept();
    ASSERT_TRUE(peer);
    EXPECT_TRUE(peer->receive().ends_with("farewell"));
}

TEST(Transport, ASocketKeepsWhatItCannotSendYetAndNoticesItsEnd)
{
    std::optional<TcpListener> listener(std::in_place, "127.0.0.1", 0);
    const int port = listener->port().value();
    std::string message;
    // Numbered pieces, nearly 6000 of them, so that lost or swapped ones show. The whole is more
    // than the system takes at once, and the socket has to hold on to the rest.
    for (int i = 0; message.size() < 6'000'000; ++i)
        message += concat(i, std::string(1000, '.'));

    const auto socket = connectTcp("localhost", port);
    socket->send(message);
    EXPECT_FALSE(socket->hasDelivered());
    std::unique_ptr<Socket> peer;
    std::string received;
    ASSERT_TRUE(eventually([&] {
        if (socket->state() == Socket::State::Open && (peer || (peer = listener->accept())))
            received += peer->receive();
        return received.size() >= message.size();
    }));
    // Compared inside EXPECT_TRUE so that a failure doesn't print megabytes.
    EXPECT_TRUE(received == message);
    EXPECT_TRUE(eventually([&] { return socket->hasDelivered(); }));

    peer->send("bye");
    // Closing right after sending: the bytes must still be readable once the socket reports
    // Closed.
    peer.reset();
    ASSERT_TRUE(eventually([&] { return socket->state() == Socket::State::Closed; }));
    EXPECT_EQ(socket->receive(), "bye");

    // Frees the port, so that the next attempt meets nobody.
    listener.reset();
    const auto refused = connectTcp("127.0.0.1", port);
    ASSERT_TRUE(eventually([&] { return refused->state() == Socket::State::Closed; }));
    EXPECT_EQ(refused->error(), "Connection refused");
}

TEST(ServerProgram, TakesLongFormsButNotEndlessOnes)
{
    RealServer server;
    const auto transport = makeSystemTransport(server.settings().standIn);
    const Envelope envelope(server.settings());
    const auto post = [&](int length) {
        return fetch(*transport, {addressOf(server),
                                  "POST",
                                  {{"Content-Type", "application/x-www-form-urlencoded"}},
                                  "edata=" + std::string(length, 'A')});
    };

    // The first form is too long and gets turned away. The second is read to its end, and as its
    // content can't be unwrapped, the answer is an error inside a proper envelope. The server must
    // have survived both to stop in good order.
    EXPECT_FALSE(post(2'000'000).isOk());
    EXPECT_EQ(envelope.unwrapReply(post(100'000).response).value()["data"]["code"], ErrorCode::Unexpected);
    EXPECT_TRUE(server.stop());
}

TEST(ServerProgram, SaysWhenAPortIsTaken)
{
    const RealServer first;
    // Each port is tried in turn while the other is 0, so the message has to name the one that
    // clashes.
    EXPECT_NE(RealServer(first.port(), 0).firstLine().find(concat("port ", first.port(), " is taken")),
              std::string::npos);
    EXPECT_NE(RealServer(0, first.hubPort()).firstLine().find(concat("port ", first.hubPort(), " is taken")),
              std::string::npos);
}
