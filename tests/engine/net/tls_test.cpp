/*
 * Checks that https and wss refuse a server whose certificate nobody vouches for, and talk to it
 * once that certificate has been loaded into the client's TLS context. One server answers both
 * kinds of connection: it makes the TLS handshake, reads a request and then either says "welcome"
 * or goes on as a web socket. The tests run frames until a reply or the end of the socket is
 * there.
 */
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/net/http.h"
#include "engine/net/network_thread.h"
#include "engine/net/web_socket.h"
#include "tests/temporary_folder.h"
#include "tests/test_server.h"
#include "tests/world_test.h"

namespace http = boost::beast::http;
namespace ssl = boost::asio::ssl;
namespace websocket = boost::beast::websocket;

// A server that has made its certificate itself.
class TlsTest : public WorldTest {
protected:
    // The server is already there when this body runs, but nobody connects before the test itself
    // does, so the certificate is loaded in time.
    TlsTest() {
        const auto certificate = CertificateFile();
        // The client compares the host it asked for with the subjectAltName, hence the address in
        // it; -nodes leaves the key without a passphrase to ask for.
        const auto make =
            "openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=here -addext subjectAltName=IP:127.0.0.1"
            " -keyout " +
            folder_.path + "/key -out " + certificate + " 2>/dev/null";
        EXPECT_EQ(std::system(make.c_str()), 0);
        tls_.use_certificate_chain_file(certificate);
        tls_.use_private_key_file(folder_.path + "/key", ssl::context::pem);
    }

    std::string CertificateFile() const { return folder_.path + "/certificate"; }

    HttpReply Get() {
        const auto asking = Http::Get("https://" + server_.Host() + "/");
        while (!asking.Result()) RunFrames(1);
        return *asking.Result();
    }

    /// What a web socket hears that sends one message and closes.
    std::string Talk() {
        std::string heard;
        const auto owner = Object::Create("owner");
        const auto socket = WebSocket::Open("wss://" + server_.Host() + "/");
        socket->opened.Add({owner, [&] { socket->Send("hello"); }});
        socket->received.Add({owner, [&](const Shared<WebSocket>&, const std::string& message) {
                                  heard += message + " ";
                                  socket->Close();
                              }});
        socket->closed.Add(
            {owner, [&](const Shared<WebSocket>&, int status) { heard += std::to_string(status); }});
        while (socket->State() != SocketState::Closed) RunFrames(1);
        return heard;
    }

private:
    // Says "welcome", or sends back what a web socket brings.
    void Serve(TestServer::Connection& connection) {
        ssl::stream<TestServer::Connection&> stream(connection, tls_);
        stream.handshake(ssl::stream_base::server);
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(stream, buffer, request);
        if (websocket::is_upgrade(request)) {
            websocket::stream<ssl::stream<TestServer::Connection&>&> socket(stream);
            // The request has been read from the stream already, so accept must be given it.
            socket.accept(request);
            socket.binary(true);
            for (;;) {
                // Reading appends to the buffer, so without this each echo would repeat the
                // messages before it.
                buffer.clear();
                socket.read(buffer);
                socket.write(buffer.data());
            }
        }
        http::response<http::string_body> response(http::status::ok, 11, "welcome");
        response.prepare_payload();
        http::write(stream, response);
    }

    const TemporaryFolder folder_;
    ssl::context tls_{ssl::context::tls_server};
    // Comes last so that it is destroyed first, while the context its connections use still
    // exists.
    TestServer server_{[this](TestServer::Connection& connection) { Serve(connection); }};
};

TEST_F(TlsTest, TalksOnlyToThoseItCanTrust) {
    const auto refused = Get();
    EXPECT_NE(refused.error.find("certificate verify failed"), std::string::npos) << refused.error;
    EXPECT_EQ(Talk(), "1006");
    // Later connections use this context too, so the refusals have to be tried before it knows the
    // certificate.
    NetworkThread::Get().tls.load_verify_file(CertificateFile());
    EXPECT_EQ(Get().body, "welcome");
    EXPECT_EQ(Talk(), "hello 1000");
}
