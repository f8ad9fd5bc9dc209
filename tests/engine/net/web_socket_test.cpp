/*
 * Lets a listener note what web sockets tell, in order, and compares the notes with what a small
 * echo server should have caused. Each note pairs the socket with "opened", a message or "closed"
 * and its status. News arrives while frames run, so the tests wait by running frames until enough
 * notes are there.
 */
#include "engine/net/web_socket.h"

#include <thread>

#include "tests/web_socket_server.h"
#include "tests/world_test.h"

// Notes all that sockets tell.
class SocketListener : public Component {
public:
    Shared<WebSocket> Open(const std::string& address, WebSocket::Reader reader = {}) {
        const auto socket = WebSocket::Open(address, std::move(reader));
        socket->opened.Add({this, &SocketListener::OnOpened});
        socket->received.Add({this, &SocketListener::OnReceived});
        socket->closed.Add({this, &SocketListener::OnClosed});
        return socket;
    }
    void OnOpened(const Shared<WebSocket>& socket) {
        EXPECT_EQ(socket->State(), SocketState::Open);
        news.push_back({socket, "opened"});
    }
    void OnReceived(const Shared<WebSocket>& socket, const std::string& message) {
        news.push_back({socket, message});
    }
    void OnClosed(const Shared<WebSocket>& socket, int status, const std::string&) {
        EXPECT_EQ(socket->State(), SocketState::Closed);
        news.push_back({socket, "closed " + std::to_string(status)});
    }

    using News = std::pair<Shared<WebSocket>, std::string>;
    std::vector<News> news;
};
COMPONENT(SocketListener)

class WebSocketTest : public WorldTest {
protected:
    // Sends back what it gets; "end" ends the connection, "drop" the line.
    static void Serve(WebSocketServer::Stream& stream, const std::string& message) {
        if (message == "end") stream.Close(4001);
        if (message == "drop") stream.Drop();
        stream.Send(message);
    }

    // Counts from the last time the news was cleared, the opening included; if too few came, it
    // would run on for good.
    void RunUntilNews(std::size_t count) {
        while (listener->news.size() < count) RunFrames(1);
    }

    WebSocketServer server{Serve};
    Ref<SocketListener> listener = Object::Create("listener")->Add<SocketListener>();
};

TEST_F(WebSocketTest, CarriesMessagesBothWays) {
    const auto socket = listener->Open("ws://" + server.Host() + "/device");
    EXPECT_EQ(socket->State(), SocketState::Connecting);
    RunUntilNews(1);
    // A zero, a byte that is not valid UTF-8 and a line break; the length is given because the
    // literal would otherwise end at the zero.
    const std::string bytes("\0\xff\n", 3), large(1'000'000, 'x');
    socket->Send(bytes);
    socket->Send(large);
    RunUntilNews(3);
    EXPECT_GT(socket->LastPart(), 0) << "nobody gives up while the large one comes";
    // This only begins the farewell: the socket is Closing until frames have run and the fourth
    // news comes.
    socket->Close();
    EXPECT_EQ(socket->State(), SocketState::Closing);
    RunUntilNews(4);
    const std::vector<SocketListener::News> expected{
        {socket, "opened"}, {socket, bytes}, {socket, large}, {socket, "closed 1000"}};
    EXPECT_EQ(listener->news, expected);
}

TEST_F(WebSocketTest, ReadsMessagesWithoutKeepingTheFrameWaiting) {
    const auto frames = std::this_thread::get_id();
    const auto socket = listener->Open("ws://" + server.Host(), [=](const std::string& bytes) {
        if (bytes == "garbage") throw std::runtime_error("cannot be read");
        return bytes + (std::this_thread::get_id() == frames ? " late" : " in time");
    });
    RunUntilNews(1);
    socket->Send("garbage");
    socket->Send("message");
    RunUntilNews(3);
    // A message that the reader throws on arrives empty, and the one after it is read as usual.
    EXPECT_EQ(listener->news[1].second, "");
    EXPECT_EQ(listener->news[2].second, "message in time");
    socket->Close();
}

TEST_F(WebSocketTest, TellsHowItEnded) {
    struct Case {
        std::string message, news;
    };
    // 4001 is the status the server chose; 1006 stands for a line that went dead without a
    // farewell.
    for (const auto& [message, news] : {Case{"end", "closed 4001"}, {"drop", "closed 1006"}}) {
        listener->news.clear();
        const auto socket = listener->Open("ws://" + server.Host());
        RunUntilNews(1);
        socket->Send(message);
        RunUntilNews(2);
        EXPECT_EQ(listener->news.back().second, news);
    }
    // Neither gets as far as opening, so the closing is the first news.
    for (const auto* address : {"ws://127.0.0.1:1", "nowhere"}) {
        listener->news.clear();
        listener->Open(address);
        RunUntilNews(1);
        EXPECT_EQ(listener->news.back().second, "closed 1006") << address;
    }
}

TEST_F(WebSocketTest, ClosedBeforeItIsOpenItNeverOpens) {
    auto forgotten = listener->Open("ws://" + server.Host());
    forgotten->Close();
    forgotten = {};
    // The test has let go of the socket, yet its closing must still be told, and as the first
    // news.
    RunUntilNews(1);
    EXPECT_TRUE(listener->news.back().second.starts_with("closed"));
}
