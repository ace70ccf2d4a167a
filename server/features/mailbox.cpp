// Letters: kept until they run out, their goods given once.
#include "protocol/mailbox.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/mailbox/model/Mail.h"
#include "server/core/Goods.h"
#include "server/core/Kept.h"
#include "server/core/Mail.h"

namespace qel {
namespace {

using namespace protocol::mailbox;
namespace codes = protocol::develop;

constexpr const char* kMails = "mails";          // the newest first
constexpr const char* kLastMail = "mails.last";  // the highest id so far
constexpr std::size_t kMostMails = 200;
constexpr std::int64_t kLifetime = 30LL * 86400;

using Mails = std::vector<Mail>;

std::int64_t now(World& world) { return world.serverMillis() / 1000; }

/// What has run out is gone.
void forgetOld(Mails& mails, World& world) {
  std::erase_if(mails, [time = now(world)](const Mail& mail) { return mail.expire && mail.expire <= time; });
}

Mails mailsOf(PlayerData& player) {
  auto mails = readFields<Mails>(player.secret(kMails));
  forgetOld(mails, player.world());
  return mails;
}

void keep(PlayerData& player, const Mails& mails) { player.secret(kMails) = writeFields(mails); }

Value unread(PlayerData& player) {
  const Mails mails = mailsOf(player);
  return Value::map(
      {{"unRead", std::count_if(mails.begin(), mails.end(), [](const Mail& mail) { return mail.isNews(); })}});
}

void markRead(PlayerData& player, Mail& mail) {
  mail.isRead = true;
  // The short life after reading is for what has nothing to give any more.
  const std::int64_t rest =
      player.world().config().getDataByNameIdAndKey("MailTemplate", mail.mail, "ExpireAfterRead").integer();
  if (rest <= 0 || mail.waits()) return;
  const std::int64_t until = now(player.world()) + rest;
  mail.expire = mail.expire ? std::min(mail.expire, until) : until;
}

Value take(PlayerData& player, Mail& mail) {
  const Value rewards = mail.rewards;
  mail.isReceived = true;
  markRead(player, mail);
  return rewards.isText() ? give(player, rewards.view()) : give(player, rewards);
}

template <class Change>
Answer change(Request request, Change&& change) {
  Mails mails = mailsOf(request.player);
  const std::int64_t id = request.params["mailId"].integer();
  const auto found = std::find_if(mails.begin(), mails.end(), [id](const Mail& mail) { return mail.id == id; });
  if (found == mails.end()) return Answer::refuse(kMailGone);
  Answer answer = change(*found);
  if (answer.resCode != GS_SUCCESS) return answer;
  answer.data.set("mails", writeFields(*found));
  keep(request.player, mails);
  return answer;
}

Answer takeMany(Request request) {
  PlayerData& player = request.player;
  Mails mails = mailsOf(player);
  std::vector<std::int64_t> wanted;
  for (const Value& id : request.params["mailIds"].items())
    if (wanted.size() < kMostMails) wanted.push_back(id.integer());
  Value taken = Value::list(), rewards = Value::list();
  for (Mail& mail : mails) {
    if (!mail.waits() || !mail.isQuick(player.world()) ||
        std::find(wanted.begin(), wanted.end(), mail.id) == wanted.end())
      continue;
    append(rewards, take(player, mail));
    taken.push(writeFields(mail));
  }
  if (taken.empty()) return Answer::refuse(kMailGone);
  keep(player, mails);
  return Value::map({{"mails", taken}, {"rewards", rewards}});
}

Mail written(World& world, std::string_view id, Value customData, Value rewards) {
  const Value& row = world.config().getRecordById("MailTemplate", id);
  if (row.isNull()) Log("server").error("No such mail: {}", id);  // its goods arrive all the same
  Mail mail;
  mail.mail = id;
  mail.time = now(world);
  mail.expire = mail.time + (row["ExpireTime"].integer() > 0 ? row["ExpireTime"].integer() : kLifetime);
  mail.customData = std::move(customData);
  mail.rewards = rewards.isNull() ? row["Reward"] : std::move(rewards);
  return mail;
}

void putIn(PlayerData& player, Mails letters) {
  Mails mails = mailsOf(player);
  for (Mail& mail : letters) {
    mail.id = player.secret(kLastMail).integer() + 1;
    player.secret(kLastMail) = mail.id;
    mails.insert(mails.begin(), std::move(mail));
  }
  while (mails.size() > kMostMails) {  // the oldest that owes nothing goes first; when all do, one gives what it has
    auto spent = std::find_if(mails.rbegin(), mails.rend(), [](const Mail& old) { return !old.waits(); });
    if (spent == mails.rend()) take(player, *(spent = mails.rbegin()));
    mails.erase(std::prev(spent.base()));
  }
  keep(player, mails);
  player.push(kPushMail, unread(player));
}

/// Letters on their way to people who need not be there.
class Postbag {
 public:
  explicit Postbag(Server& server) : _server(server), _letters(server, "postbag") {
    server.onEveryRequest([this](PlayerData& player) { handOver(player); });
    server.onPoll([this] {
      if (std::exchange(_isNew, false)) _server.forEverybody([this](PlayerData& player) { handOver(player); });
    });
  }

  void add(std::string_view roleId, Mail mail) {
    Mails& letters = _letters.edit(roleId).all;
    forgetOld(letters, _server.world());
    letters.push_back(std::move(mail));
    _isNew = true;
  }

 private:
  struct Letters {
    Mails all;  // the oldest first
    template <class F>
    void fields(F& f) {
      f("all", all);
    }
  };
  void handOver(PlayerData& player) {
    const Letters* letters = _letters.find(player.roleId());
    if (!letters) return;
    putIn(player, letters->all);
    _letters.erase(player.roleId());
  }

  Server& _server;
  Kept<Letters> _letters;  // by role id
  bool _isNew = false;     // somebody who is here may have got one
};

}  // namespace

void sendMail(PlayerData& player, std::string_view id, Value customData, Value rewards) {
  putIn(player, {written(player.world(), id, std::move(customData), std::move(rewards))});
}

void sendMail(Server& server, std::string_view roleId, std::string_view id, Value customData, Value rewards) {
  server.get<Postbag>().add(roleId, written(server.world(), id, std::move(customData), std::move(rewards)));
}

namespace features {

void mailbox(Server& server) {
  server.handle(kAllMails, [](Request request) {
    return Answer(Value::map({{"mails", writeFields(mailsOf(request.player))}}));
  });
  server.handle(kReadMail, [](Request request) {
    return change(request, [&](Mail& mail) {
      markRead(request.player, mail);
      return Answer(Value::map());
    });
  });
  server.handle(kMailRewards, [](Request request) {
    return change(request, [&](Mail& mail) {
      if (!mail.waits()) return Answer::refuse(codes::kAlreadyDone);
      return Answer(Value::map({{"rewards", take(request.player, mail)}}));
    });
  });
  server.handle(kAllMailRewards, takeMany);
  server.handle(kUnreadMails, [](Request request) { return Answer(unread(request.player)); });
  server.handle(kEnterMailbox, [](Request) { return Answer(); });
  server.onNewPlayer([](PlayerData& player) { sendMail(player, "Mail001"); });
  server.get<Postbag>();
}

}  // namespace features
}  // namespace qel
