#pragma once

#include <memory>

#include "engine/net/Network.h"

namespace qel {

/// Reaches a server in the same process, under every address. The same messages travel as over sockets and arrive with
/// the next poll(), so a game on one machine needs no ports and tests need no waiting.
class LocalNetwork : public Network {
 public:
  explicit LocalNetwork(NetworkPeer& server);
  ~LocalNetwork() override;

  std::unique_ptr<Channel> connect(std::string_view host, int port) override;
  Connection request(HttpRequest request, Answered answered) override;
  void poll() override;

  /// For tests: every connection breaks; what is under way is lost.
  void breakConnections();
  /// For tests: messages arrive after so many polls from now on. As over sockets, a new connection takes two questions
  /// with their answers, which is four times as long.
  void setDelay(int polls) { _line->delay = polls; }
  /// For tests: while false, nothing can be reached.
  void setReachable(bool reachable);

 private:
  struct Line {
    // In polls
    int now = 0, delay = 0;
  };
  struct Pipe;
  struct End;
  struct Call;
  class LocalChannel;

  NetworkPeer& _server;
  bool _reachable = true;
  const std::shared_ptr<Line> _line = std::make_shared<Line>();
  std::vector<std::shared_ptr<Pipe>> _pipes;
  std::vector<std::weak_ptr<Call>> _calls;
};

}  // namespace qel
