/*
 * Sends HTTPS requests through SocketNetwork to a small TLS server on this machine, and checks
 * that only a certificate that is vouched for and names the host leads to an answer. Each
 * TlsServer makes its own key and certificate, then serves one connection on its own thread while
 * the test polls the network. The certificates sign themselves, so the file named by SSL_CERT_FILE
 * decides which of them the client accepts.
 */
#include <gtest/gtest.h>

#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <thread>

#include "common/Clock.h"
#include "engine/net/SocketNetwork.h"
#include "server/ListeningSocket.h"

namespace qel {
namespace {

// Turns a C function that frees something into a deleter. The function is part of the type, so the
// deleter stores nothing.
template <auto Free>
struct Freed {
  void operator()(auto* thing) const { Free(thing); }
};
using Key = std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Freed<X509_free>>;

// Subject and issuer are the same name, and the key signs its own public half. The signature
// covers the other fields, so it comes last. The caller keeps `key`.
Certificate signedByItself(const std::string& host, EVP_PKEY* key) {
  Certificate made(X509_new());
  // Versions count from zero, so 2 means X.509 v3.
  X509_set_version(made.get(), 2);
  ASN1_INTEGER_set(X509_get_serialNumber(made.get()), 1);
  X509_gmtime_adj(X509_getm_notBefore(made.get()), -60);
  X509_gmtime_adj(X509_getm_notAfter(made.get()), 3600);
  X509_set_pubkey(made.get(), key);
  X509_NAME* name = X509_get_subject_name(made.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(host.c_str()), -1, -1, 0);
  X509_set_issuer_name(made.get(), name);
  X509_sign(made.get(), key, EVP_sha256());
  return made;
}

/// A TLS server for one client. Its certificate names `host`.
class TlsServer {
 public:
  TlsServer(const std::string& host, std::string body)
      : _key(EVP_EC_gen("P-256")), _certificate(signedByItself(host, _key.get())), _body(std::move(body)) {
    // The thread uses the other members, so it starts only after they are made.
    _thread = std::thread([this] { serve(); });
  }
  ~TlsServer() {
    // Wakes accept() if no client ever came, as for `stranger` in the test. Otherwise join() would
    // wait forever.
    shutdown(_listener.socket, SHUT_RDWR);
    _thread.join();
  }
  void writeCertificate(const std::string& file) const {
    FILE* out = std::fopen(file.c_str(), "w");
    PEM_write_X509(out, _certificate.get());
    std::fclose(out);
  }
  int port() const { return _listener.port; }

 private:
  void serve() {
    const int client = accept(_listener.socket, nullptr, nullptr);
    if (client < 0) return;
    const std::unique_ptr<SSL_CTX, Freed<SSL_CTX_free>> context(SSL_CTX_new(TLS_server_method()));
    SSL_CTX_use_certificate(context.get(), _certificate.get());
    SSL_CTX_use_PrivateKey(context.get(), _key.get());
    const std::unique_ptr<SSL, Freed<SSL_free>> connection(SSL_new(context.get()));
    SSL_set_fd(connection.get(), client);
    char received[4096];
    const bool proved = SSL_accept(connection.get()) == 1;
    // When several servers share an address, a client that doesn't name its host can't reach any of them.
    const char* wanted = SSL_get_servername(connection.get(), TLSEXT_NAMETYPE_host_name);
    if (proved && wanted && SSL_read(connection.get(), received, sizeof received) > 0) {
      const std::string answer =
          "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(_body.size()) + "\r\n\r\n" + _body;
      SSL_write(connection.get(), answer.data(), static_cast<int>(answer.size()));
      SSL_shutdown(connection.get());
    }
    // SSL_set_fd() leaves the socket to its caller, so freeing the connection doesn't close it.
    close(client);
  }

  Key _key;
  Certificate _certificate;
  std::string _body;
  ListeningSocket _listener;
  std::thread _thread;
};

TEST(TlsConnection, AcceptsOnlyAValidCertificateOfTheHost) {
  // A TLS record holds at most 16 KB of data, so the client has to join many pieces.
  const std::string body(300'000, 'x');
  const struct {
    const char* name;
    const char* host;
    // Whether the client trusts the certificate
    bool isTrusted;
    // Whether the request gets an answer
    bool answers;
  } cases[] = {{"itself", "localhost", true, true},
               {"somebody else", "elsewhere.example", true, false},
               {"nobody vouches for it", "localhost", false, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    // `stranger` has the right host name but another key. When its certificate goes into the file,
    // nothing there vouches for the one that the server shows.
    TlsServer server(c.host, body), stranger("localhost", "");
    const std::string file = testing::TempDir() + "/vouched.pem";
    (c.isTrusted ? server : stranger).writeCertificate(file);
    setenv("SSL_CERT_FILE", file.c_str(), 1);
    SocketNetwork network;
    unsetenv("SSL_CERT_FILE");
    std::optional<HttpAnswer> answer;
    HttpRequest request;
    request.url = "https://localhost:" + std::to_string(server.port()) + "/x";
    request.timeout = kMostWaitSeconds;
    const Connection call = network.request(request, [&](const HttpAnswer& got) { answer = got; });
    const SystemClock clock;
    for (const double end = clock.seconds() + kMostWaitSeconds; !answer && clock.seconds() < end; usleep(200))
      network.poll();
    ASSERT_TRUE(answer);
    // A refused connection calls back as well, with status 0 and an empty body.
    EXPECT_EQ(answer->status, c.answers ? 200 : 0) << answer->error;
    EXPECT_EQ(answer->body, c.answers ? body : "");
    EXPECT_EQ(answer->hasInvalidCertificate, !c.answers) << "or the player looks for another fault";
    if (!c.answers) {
      EXPECT_NE(answer->error.find("no safe connection"), std::string::npos) << answer->error;
    }
  }
}

}  // namespace
}  // namespace qel
