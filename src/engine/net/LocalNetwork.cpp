/*
 * Links each client channel to the server by a shared pipe with two inboxes: sending puts a
 * numbered message into the other end's inbox. A poll first settles the waiting HTTP requests,
 * then advances the poll count, and then opens, serves or breaks the pipes. Closing or breaking
 * only sets flags, which a poll turns into lost() signals.
 */
#include "engine/net/LocalNetwork.h"

#include <algorithm>
#include <utility>

#include "common/File.h"
#include "common/Log.h"

namespace qel {

/// One end of a connection. What it receives waits here until the next poll.
struct LocalNetwork::End {
  Signal<> opened, lost;
  Signal<std::string_view> received;
  // Messages, each with the number of the poll in which it arrives
  std::vector<std::pair<int, std::string>> inbox;
  // Somebody still owns the channel.
  bool held = true;
};

/// A connection with both its ends.
struct LocalNetwork::Pipe {
  End client, server;
  std::shared_ptr<const Line> line;
  // The number of the poll in which the connection opens
  int ready = 0;
  bool open = false;
  bool broken = false;
};

class LocalNetwork::LocalChannel : public Channel {
 public:
  // The member pointers let one class serve both ends: the server's channel gets them in reverse.
  LocalChannel(std::shared_ptr<Pipe> pipe, End Pipe::*here, End Pipe::*there)
      : _pipe(std::move(pipe)), _here((*_pipe).*here), _there((*_pipe).*there) {}
  ~LocalChannel() override { _here.held = false; }

  bool open() const override { return _pipe->open && !_pipe->broken; }
  void send(std::string_view message) override {
    // Sent between polls with `now` at 5, a message arrives in poll 6 with a delay of 0 or 1, and
    // in poll 8 with 3.
    if (open()) _there.inbox.emplace_back(_pipe->line->now + _pipe->line->delay, message);
  }
  Signal<>& opened() override { return _here.opened; }
  Signal<std::string_view>& received() override { return _here.received; }
  Signal<>& lost() override { return _here.lost; }

 private:
  std::shared_ptr<Pipe> _pipe;
  End& _here;
  End& _there;
};

/// An HTTP request that waits for its answer.
struct LocalNetwork::Call {
  HttpRequest request;
  Answered answered;

  void finish(HttpAnswer answer) {
    // A file that can't be read gives an empty body and leaves the status as it is.
    if (!answer.file.empty()) answer.body = readFile(std::exchange(answer.file, {})).value_or("");
    if (answer.body.size() > request.maxBytes) return answered({.error = "The answer is too large"});
    if (request.progress && answer.status) request.progress(answer.body.size(), answer.body.size());
    answered(answer);
  }
};

LocalNetwork::LocalNetwork(NetworkPeer& server) : _server(server) {}
LocalNetwork::~LocalNetwork() = default;

std::unique_ptr<Channel> LocalNetwork::connect(std::string_view, int) {
  auto pipe = std::make_shared<Pipe>();
  pipe->broken = !_reachable;
  pipe->line = _line;
  pipe->ready = _line->now + 4 * _line->delay;
  _pipes.push_back(pipe);
  return std::make_unique<LocalChannel>(pipe, &Pipe::client, &Pipe::server);
}

Connection LocalNetwork::request(HttpRequest request, Answered answered) {
  auto call = std::make_shared<Call>(Call{std::move(request), std::move(answered)});
  // Held weakly, so that a dropped connection leaves poll() nothing to lock.
  _calls.push_back(call);
  return Connection(std::move(call));
}

void LocalNetwork::poll() {
  // Requests made by callbacks go into the emptied list and wait for the next poll.
  for (const auto& waiting : std::exchange(_calls, {})) {
    const auto call = waiting.lock();
    if (!call) continue;
    if (!_reachable) {
      call->finish({.error = "The server can't be reached"});
      continue;
    }
    try {
      _server.answer(call->request, [waiting](const HttpAnswer& answer) {
        if (const auto call = waiting.lock()) call->finish(answer);
      });
    } catch (const std::exception& error) {
      // The server may fail, for example when its disk is full.
      Log("net").error("An HTTP request failed: {}", error.what());
      call->finish({.status = 500});
    }
  }

  ++_line->now;
  const auto deliver = [this](const Pipe& pipe, End& end) {
    // Stops at the first message that isn't due, so the order holds even after the delay shrinks:
    // with 9 queued before 6, both wait for poll 9.
    const auto due =
        std::ranges::find_if(end.inbox, [this](const auto& message) { return message.first > _line->now; });
    // Taken out before any signal, because a handler may cause new messages to this inbox.
    std::vector<std::pair<int, std::string>> arrived(end.inbox.begin(), due);
    end.inbox.erase(end.inbox.begin(), due);
    for (const auto& [poll, message] : arrived)
      if (end.held && !pipe.broken) end.received(message);
  };
  // Connections that are made while this runs have their turn in the next poll.
  for (const auto& pipe : std::vector(_pipes)) {
    // A client that left before the opening falls through to the break below, and the server gets
    // no channel for it.
    if (!pipe->broken && !pipe->open && pipe->client.held) {
      if (_line->now < pipe->ready) continue;
      pipe->open = true;
      _server.accept(std::make_unique<LocalChannel>(pipe, &Pipe::server, &Pipe::client));
      pipe->client.opened();
      continue;
    }
    // Comes before the check for a closed end, so that what this end sent before closing still
    // arrives if it is due.
    deliver(*pipe, pipe->server);
    deliver(*pipe, pipe->client);
    if (pipe->broken || !pipe->client.held || !pipe->server.held) {
      pipe->broken = true;
      // Clearing `held` makes lost() signal once, and not at an end that closed its own channel.
      if (std::exchange(pipe->client.held, false)) pipe->client.lost();
      if (std::exchange(pipe->server.held, false)) pipe->server.lost();
    }
  }
  std::erase_if(_pipes, [](const auto& pipe) { return pipe->broken && !pipe->client.held && !pipe->server.held; });
}

void LocalNetwork::breakConnections() {
  for (const auto& pipe : _pipes) pipe->broken = true;
}

// Being reachable again revives no broken pipe; it takes a new connect().
void LocalNetwork::setReachable(bool reachable) {
  _reachable = reachable;
  if (!reachable) breakConnections();
}

}  // namespace qel
