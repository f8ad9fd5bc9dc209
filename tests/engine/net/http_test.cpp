/*
 * Runs the HTTP client against a server inside the test and checks what is sent, what comes back,
 * how long it waits and how it reports failure. The shared server answers with an echo of the
 * request, so the reply's body shows what the client has sent. Requests run as tasks, and the
 * tests keep frames going until a result is there.
 */
#include "engine/net/http.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <future>

#include "tests/test_server.h"
#include "tests/world_test.h"

namespace http = boost::beast::http;

class HttpTest : public WorldTest {
protected:
    // Answers with what it was asked, and with the status that the path names.
    static void Serve(TestServer::Connection& connection) {
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(connection, buffer, request);
        const std::string path(request.target());
        if (path == "/silence") {
            http::read(connection, buffer, request);  // until the client has lost patience
            return;
        }
        http::response<http::string_body> response(
            path == "/missing" ? http::status::not_found : http::status::ok, 11);
        // A GET without content type or body leaves both parts empty, so its answer ends in two
        // line breaks.
        response.body() = std::string(request.method_string()) + " " + path + "\n" +
                          std::string(request[http::field::content_type]) + "\n" + request.body();
        response.prepare_payload();
        if (path == "/slowly") {
            http::response_serializer<http::string_body> rest(response);
            http::write_header(connection, rest);
            // One byte goes out every 60 ms: the 13 bytes of "GET /slowly\n\n" take about 0.78 s,
            // longer than the 0.5 s the client is given, though no single pause is.
            for (rest.limit(1); !rest.is_done(); std::this_thread::sleep_for(std::chrono::milliseconds(60)))
                http::write_some(connection, rest);
            return;
        }
        http::write(connection, response);
    }

    HttpReply Wait(const Task<HttpReply>& task) {
        while (!task.Result()) RunFrames(1);
        return *task.Result();
    }

    std::string At(const std::string& path) const { return "http://" + server.Host() + path; }

    TestServer server{Serve};
};

TEST_F(HttpTest, AsksAndSends) {
    const auto page = Wait(Http::Get(At("/page?id=5")));
    EXPECT_EQ(page.status, 200);
    EXPECT_EQ(page.body, "GET /page?id=5\n\n");

    // Escaping goes byte by byte: đ is two bytes in UTF-8 and becomes %c4%91, and + becomes %2b,
    // since a bare one means a blank in a form.
    const auto form = Wait(Http::Post(At("/save"), {{"PID", "7"}, {"ST", "{\"a\": \"b&c=đ+\"}"}}));
    EXPECT_EQ(form.body,
              "POST /save\napplication/x-www-form-urlencoded\n"
              "PID=7&ST=%7b%22a%22%3a%20%22b%26c%3d%c4%91%2b%22%7d");

    const auto file = Wait(Http::Upload(At("/logs"), {{"logFile", "line 1\r\nline 2", "network.log"}}));
    // The boundary is not known beforehand, so the test takes its 32 characters from the echoed
    // content type.
    const auto boundary = "--" + file.body.substr(file.body.find("boundary=") + 9, 32);
    EXPECT_EQ(file.body.substr(file.body.find("--")),
              boundary +
                  "\r\nContent-Disposition: form-data; name=\"logFile\"; filename=\"network.log\"\r\n"
                  "Content-Type: application/octet-stream\r\n\r\nline 1\r\nline 2\r\n" +
                  boundary + "--\r\n");
}

TEST_F(HttpTest, WaitsAsLongAsSomethingComes) {
    EXPECT_EQ(Wait(Http::Get(At("/slowly"), 0.5)).body, "GET /slowly\n\n");
}

TEST_F(HttpTest, TellsHowMuchHasCome) {
    // Declared before the server, so that it still exists while the server's function waits on it.
    std::promise<void> goOn;
    const TestServer slow([&](TestServer::Connection& connection) {
        const auto write = [&](std::string_view text) {
            boost::asio::write(connection, boost::asio::buffer(text));
        };
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(connection, buffer, request);
        write("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf ");
        goOn.get_future().wait();
        write("there");
    });
    const auto progress = std::make_shared<std::atomic<std::int64_t>>(0);
    // Whether this still runs is asked below as well, since after a failure the counter might
    // never reach 5.
    const auto asking = Http::Get("http://" + slow.Host(), 5, progress);
    while (*progress < 5 && asking.IsRunning()) RunFrames(1);
    EXPECT_EQ(*progress, 5);
    EXPECT_TRUE(asking.IsRunning());
    goOn.set_value();
    EXPECT_EQ(Wait(asking).body, "half there");
}

TEST_F(HttpTest, SaysWhatWentWrong) {
    const auto missing = Wait(Http::Get(At("/missing")));
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.error, "404 Not Found");

    // A server that keeps silent, a port where nobody is expected to listen, two malformed
    // addresses and TLS towards a plain server: none brings a status, so it stays 0 and the error
    // must say something.
    for (const auto& address : {At("/silence"), std::string("http://127.0.0.1:1/"), std::string("nowhere"),
                                std::string("http://a b/"), "https://" + server.Host() + "/"}) {
        const auto reply = Wait(Http::Get(address, 0.05));
        EXPECT_EQ(reply.status, 0) << address;
        EXPECT_NE(reply.error, "") << address;
    }
}
