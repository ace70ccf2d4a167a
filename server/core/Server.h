#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "common/OneOfEach.h"
#include "common/Owner.h"
#include "common/Value.h"
#include "legs/World.h"
#include "protocol/Ask.h"
#include "protocol/ResultCode.h"

namespace qel {

class Archive;

class PlayerData;

/// What a request is answered with. Any code but 0 refuses it: then nothing that the handler changed remains.
struct Answer {
  int resCode = GS_SUCCESS;
  Value data;
  // For developers: why a battle was not believed, and the like.
  std::string desc;
  // Runs after a refusal has undone the rest, such as to count how often somebody has tried.
  std::function<void(PlayerData&)> afterRefusal;
  Answer() = default;
  Answer(Value content) : data(std::move(content)) {}
  static Answer refuse(int code, std::string_view desc = {}) {
    Answer answer;
    answer.resCode = code;
    answer.desc = desc;
    return answer;
  }
};

/// What the handler of a typed request gives back: the reply, or a code to refuse with (0 is a success without a
/// reply). A handler that only ever returns one of the two may have it as its return type.
template <class Reply>
struct AnswerTo : Answer {
  AnswerTo(const Reply& reply) : Answer(writePresent(reply)) {}
  AnswerTo(int code) { resCode = code; }
  AnswerTo(Answer answer) : Answer(std::move(answer)) {}
};

/// Something that a player has done, for whoever counts such things: tasks, activities, rankings.
struct Deed {
  // What was done: a DeedKind, as goals name it. Empty when nothing was done, but goals shall be checked again.
  std::string_view kind;
  double times = 1;
  /// What the deed was done with. A goal that names some of these counts only deeds that had all of them.
  std::vector<std::string_view> with = {};
  /// Whoever gives something for the deed adds it to this list, from which the player reads what has come. Null where
  /// nobody would read it.
  Value* rewards = nullptr;
};

/// One player's data in the form in which it goes over the wire, and the same rules that the client runs on it.
///
/// Every change made here goes into the answer's diff ("d", "del") by itself, is stored with it, and reaches the models
/// of world() at once. A change to an equal value is none.
class PlayerData {
 public:
  virtual ~PlayerData() = default;
  /// The account's id, "_", the server's id: "1001_1".
  virtual const std::string& roleId() const = 0;
  /// The player's models and what they need. Call world() anew in every request, because a refused one may replace it.
  virtual World& world() = 0;

  /// The whole tree as the login sends it: {"player": {"level": 5, "bag": ..., "develop": {"heroes": ...}}, ...}.
  virtual const Value& tree() const = 0;
  /// player.at("player.develop.heroes.H002.level"); null when there is nothing.
  const Value& at(std::string_view path) const;
  /// Makes missing maps on the way to `path`. Keys that the new value lacks are deleted on the client, too.
  virtual void set(std::string_view path, Value value) = 0;
  virtual void remove(std::string_view path) = 0;
  /// Adds to a number and gives the new one; a missing number counts as 0.
  double add(std::string_view path, double amount);

  /// What only the server may know: seeds handed out, draws so far. Stored, never sent.
  virtual Value& secret(std::string_view key) = 0;
  /// A secret to read, not to change, so that nothing has to be stored.
  virtual const Value& secret(std::string_view key) const = 0;
  /// The keys of all secrets that begin with `beginning`.
  virtual std::vector<std::string> secretKeys(std::string_view beginning) const = 0;
  /// Reports what the player has done, for tasks and others who count it:  player.did({DeedKind::kDraw, times});
  virtual void did(const Deed& deed) = 0;
  /// Returns `code`, and notes a text that tells more than the code's own. It is sent with a refusal by this code.
  ///   return player.because(kConditionMissing, "Stage_NoTeam");
  virtual int because(int code, std::string_view text, const Value& words = {}) = 0;
  /// Sends a message to this player's client, now or when it is back. For what matters only now, take Server::tell.
  virtual void push(int op, Value data) = 0;
  template <class Data>
  void push(const Push<Data>& push, const std::type_identity_t<Data>& data) {
    this->push(push.opcode, writePresent(data));
  }
  /// Whether a client of this player is connected.
  virtual bool online() const = 0;
};

struct Request {
  PlayerData& player;
  const Value& params;
};

/// The game server: it keeps what players own and decides what they may do. Features bring their handlers; the core
/// brings storage, answers, diffs and pushes.
///
/// Whatever a handler or a callback below changes is stored together with the answer, or not at all. Other players may
/// be changed, too: they get their changes as a push.
class Server {
 public:
  virtual ~Server() = default;
  /// Registers the handler of an opcode. A second one for the same opcode throws, and names both places. When a handler
  /// itself throws, the client gets GS_SERVER_ERROR.
  virtual void handle(int opcode, std::function<Answer(Request)> handler,
                      std::source_location owner = std::source_location::current()) = 0;
  /// A handler takes the player and the request's parameters, and returns an AnswerTo<Reply>. Parameters that are
  /// missing, of another type or out of range are refused before it runs. Whether a thing exists and belongs to the
  /// player is for the handler to check:
  ///
  ///   server.handle(kFriendRemark, [&](PlayerData& player, const Remark& asked) {
  ///     return friends.remark(player, asked.rid, asked.remark);
  ///   });
  template <class Params, class Reply, class Handler>
  requires std::is_invocable_v<Handler&, PlayerData&, const Params&>
  void handle(const Ask<Params, Reply>& ask, Handler handler,
              std::source_location owner = std::source_location::current()) {
    const auto checked = [handler = std::move(handler)](Request request) mutable -> Answer {
      Params asked;
      if (const std::string fault = readChecked(request.params, asked); !fault.empty())
        return Answer::refuse(GS_BAD_REQUEST, fault);
      return AnswerTo<Reply>(handler(request.player, asked));
    };
    handle(ask.opcode, checked, owner);
  }
  /// handle() for a request without parameters.
  template <class Reply, class Handler>
  requires std::is_invocable_v<Handler&, PlayerData&>
  void handle(const Ask<Nothing, Reply>& ask, Handler handler,
              std::source_location owner = std::source_location::current()) {
    const auto answer = [handler = std::move(handler)](PlayerData& player, const Nothing&) mutable {
      return AnswerTo<Reply>(handler(player));
    };
    handle(ask, answer, owner);
  }
  /// Looks at every request before its handler: 0 lets it through, any other result code refuses it.
  virtual void onRequest(std::function<int(PlayerData&, int opcode)> check) = 0;
  /// Runs `work` before each request of this opcode. Its changes are stored even if the request is refused. For long
  /// work that serves everybody: undone, it would have to be done again for the next request.
  virtual void beforeRequest(int opcode, std::function<void(PlayerData&)> work) = 0;
  /// Keeps the models of world() in step: gets what changed and what was deleted, in the form of an answer's "d" and
  /// "del"; a new world first gets the whole tree.
  virtual void onSync(std::function<void(PlayerData&, const Value& changes, const Value& deletions)> callback) = 0;
  /// Runs for every new player, to give what a feature starts with.
  virtual void onNewPlayer(std::function<void(PlayerData&)> callback) = 0;
  /// Runs at every login, before the player's data is sent.
  virtual void onLogin(std::function<void(PlayerData&)> callback) = 0;
  /// Runs when a player's client has disconnected. If only its connection was lost, it is soon back, without a login.
  virtual void onLeaving(std::function<void(PlayerData&)> callback) = 0;
  /// Runs at every login and before every other request: after a lost connection a client comes back without a login.
  void onEveryRequest(const std::function<void(PlayerData&)>& callback) {
    onLogin(callback);
    onRequest([callback](PlayerData& player, int) { return callback(player), 0; });
  }
  /// Runs once for each game day on which the player is there: before the data of the day's first login is sent, or at
  /// 05:00 for who is online. For a new player, too.
  virtual void onNewDay(std::function<void(PlayerData&)> callback) = 0;

  /// Runs for all that players do: see PlayerData::did(). Its changes are stored or undone together with the deed.
  virtual void onDeed(std::function<void(PlayerData&, const Deed&)> callback) = 0;

  /// Registers a listener for messages that matter only now, such as the taps of a live fight. A client sends them once
  /// (Service::tell) and gets no answer. What was on its way when the connection broke is lost.
  virtual void hear(int op, std::function<void(PlayerData&, const Value& said)> listener,
                    std::source_location owner = std::source_location::current()) = 0;
  /// Sends a push to those of `whom` who are online now. It is neither stored nor sent again. Telling many players
  /// costs little more than telling one; in a crowd the last ones get it a moment later.
  virtual void tell(const std::vector<PlayerData*>& whom, int op, const Value& data) = 0;
  template <class Data>
  void tell(const std::vector<PlayerData*>& whom, const Push<Data>& push, const std::type_identity_t<Data>& data) {
    tell(whom, push.opcode, writePresent(data));
  }

  /// The player of a role id, online or not. Null for an unknown one, and for one whose data is damaged, though parts
  /// of it may still be read below.
  virtual PlayerData* player(std::string_view roleId) = 0;
  /// The role ids of all players, in the order in which they began.
  virtual std::vector<std::string> roleIds() const = 0;
  /// The players who are online now.
  virtual std::vector<PlayerData*> online() = 0;
  /// Whether a client of the player is connected, also while its login is still under way.
  virtual bool isHere(std::string_view roleId) const = 0;
  /// Runs `work` for each player who is online now, a few at every poll, so that no request has to wait for thousands
  /// of players. Its changes are stored for each player separately.
  virtual void forEverybody(std::function<void(PlayerData&)> work) = 0;
  /// The same as player(roleId)->at(path), without loading all that the player owns: for lists and cards of other
  /// players. The path has at least two steps ("player.level").
  virtual Value read(std::string_view roleId, std::string_view path) const = 0;
  /// read() for every player, in the order in which they began.
  virtual std::vector<std::pair<std::string, Value>> readAll(std::string_view path) const = 0;
  /// A player's secret(key), without loading all that the player owns.
  virtual Value readSecret(std::string_view roleId, std::string_view key) const = 0;
  /// Everybody's secret(key), of those who have one.
  virtual std::vector<std::pair<std::string, Value>> readAllSecrets(std::string_view key) const = 0;

  /// The one instance of a class that features share, such as Neighbours. It is made on first use, from this server.
  template <class Service>
  Service& get() {
    return _services.get<Service>(*this);
  }
  /// Tables, texts, time and chance for what belongs to no player.
  virtual World& world() = 0;
  /// The server's number, which stands after the "_" in role ids.
  virtual int id() const = 0;
  /// A secret of the whole server. It is stored with the answer of the request that changes it, or undone with it.
  /// Whatever is more than a number or two is a struct of its own, in StoredRecords.
  virtual Value& secret(std::string_view key) = 0;
  virtual const Value& secret(std::string_view key) const = 0;
  /// The keys of all secrets that begin with `beginning`.
  virtual std::vector<std::string> secretKeys(std::string_view beginning) const = 0;
  /// Names secrets of the server that nobody misses for long, such as talk: damaged ones begin anew. While any other
  /// can't be read, the server doesn't start.
  virtual void canBeginAnew(const std::function<bool(std::string_view secret)>& which) = 0;
  /// Keeps what is written once and seldom read, such as fights that can be watched again.
  virtual Archive& archive() = 0;
  /// Fires just before changes are stored. Whoever holds copies of secrets has to write them back now.
  Signal<>& beforeStoring() { return _beforeStoring; }
  /// Fires when all changes were stored (true) or undone (false).
  Signal<bool>& settled() { return _settled; }
  /// Runs at every poll, some 30 times a second, for work that nobody asks for. Long work goes in slices: the players
  /// wait meanwhile.
  virtual void onPoll(std::function<void()> callback) = 0;
  /// Runs one of many pieces of work in a poll. Its changes are stored at once. If it throws, they are undone, the log
  /// says why, and the result is false. Never call it within a request, which would be stored half done.
  virtual bool attempt(const std::function<void()>& work) = 0;

 protected:
  /// Call it in the destructor of the server, while everything that services use is still there.
  void endServices() { _services.end(); }

 private:
  Signal<> _beforeStoring;
  Signal<bool> _settled;
  OneOfEach _services;
};

/// Registers the handlers of every feature in features.inc.
void registerFeatures(Server& server);

}  // namespace qel
