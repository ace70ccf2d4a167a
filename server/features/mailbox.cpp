// Letters: kept until they run out, their goods given once.
#include "protocol/mailbox.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>
#include <vector>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/mailbox/model/Mail.h"
#include "server/core/Goods.h"
#include "server/core/Kept.h"
#include "server/core/Mail.h"

namespace qel {
namespace {

using namespace protocol::mailbox;
namespace codes = protocol::develop;

// The newest first
constexpr const char* kMails = "mails";
// The highest id so far.
constexpr const char* kLastMail = "mails.last";
// Goods wait for who is away. Earlier versions let them run out, so what nobody has seen begins anew, once.
constexpr const char* kWaiting = "mails.waiting";
constexpr std::size_t kMostMails = 200;
// Of one person in the postbag, which is always in memory. His mailbox isn't, and takes them then.
constexpr std::size_t kMostWaiting = 20;
constexpr std::int64_t kLifetime = 30LL * TimeUtil::kDaySeconds;

using Mails = std::vector<Mail>;

std::int64_t now(World& world) { return world.serverMillis() / 1000; }

/// What has run out is gone.
Mails mailsOf(PlayerData& player) {
  auto mails = readFields<Mails>(std::as_const(player).secret(kMails));
  std::erase_if(mails, [time = now(player.world())](const Mail& mail) { return mail.hasRunOut(time); });
  return mails;
}

/// With the goods of those that have run out, as far as there is room: on another day the date may be right again.
void keep(PlayerData& player, Mails mails) {
  for (Mail& old : readFields<Mails>(player.secret(kMails)))
    if (mails.size() < kMostMails && old.waits() && old.hasRunOut(now(player.world())) &&
        std::ranges::find(mails, old.id, &Mail::id) == mails.end())
      mails.push_back(std::move(old));
  std::ranges::sort(mails, std::greater(), &Mail::id);
  player.secret(kMails) = writeFields(mails);
}

/// Its time runs from now on.
void begin(Mail& mail, World& world) {
  const std::int64_t lifetime = world.config().row<MailTemplateRow>(mail.mail).expireTime;
  mail.time = now(world);
  mail.expire = mail.time + (lifetime > 0 ? lifetime : kLifetime);
}

/// The player is here, so the time begins of all that came while he was away. It begins anew for goods that came while
/// the clock stood long ago: they have run out as soon as it is right again, and nobody would see them. True when
/// something has changed.
bool beginWhatWaits(Mails& mails, World& world) {
  const std::int64_t today = now(world);
  // One of a later day lies there already, so now the clock stands long ago, and what waits goes on waiting.
  const bool isLongAgo =
      std::ranges::any_of(mails, [today](const Mail& mail) { return mail.time > today + TimeUtil::kDaySeconds; });
  std::int64_t latest = 0;
  bool begun = false;
  for (Mail& mail : std::views::reverse(mails)) {
    const bool wasLongAgo = mail.time + TimeUtil::kDaySeconds < latest;
    if (mail.time <= today) latest = std::max(latest, mail.time);
    if (mail.expire ? !(wasLongAgo && mail.waits() && mail.hasRunOut(today)) : isLongAgo) continue;
    begin(mail, world);
    begun = true;
  }
  return begun;
}

void beginWhatWaitsFor(PlayerData& player) {
  auto mails = readFields<Mails>(std::as_const(player).secret(kMails));
  const bool isFirst = std::as_const(player).secret(kWaiting).isNull();
  if (isFirst) {
    player.secret(kWaiting) = true;
    for (Mail& mail : mails)
      if (!mail.isRead && mail.waits() && mail.hasRunOut(now(player.world()))) mail.expire = 0;
  }
  if (beginWhatWaits(mails, player.world()) || isFirst) player.secret(kMails) = writeFields(mails);
}

Unread unread(PlayerData& player) {
  const Mails mails = mailsOf(player);
  return {static_cast<int>(std::ranges::count_if(mails, &Mail::isNews))};
}

void markRead(PlayerData& player, Mail& mail) {
  mail.isRead = true;
  // The short life after reading is for what has nothing to give any more.
  const std::int64_t rest = player.world().config().row<MailTemplateRow>(mail.mail).expireAfterRead;
  if (rest <= 0 || mail.waits()) return;
  const std::int64_t until = now(player.world()) + rest;
  mail.expire = mail.expire ? std::min(mail.expire, until) : until;
}

void markTaken(PlayerData& player, Mail& mail) {
  mail.isReceived = true;
  markRead(player, mail);
}

/// Only once the mailbox is kept: what arrives may bring another letter.
Value giveContent(PlayerData& player, const Mail& mail) {
  return mail.rewards.isText() ? give(player, mail.rewards.view()) : give(player, mail.rewards);
}

AnswerTo<ReadLetter> readOne(PlayerData& player, const Letter& asked) {
  Mails mails = mailsOf(player);
  const auto mail = std::ranges::find(mails, asked.mailId, &Mail::id);
  if (mail == mails.end()) return kMailGone;
  markRead(player, *mail);
  keep(player, mails);
  return ReadLetter{writeFields(*mail)};
}

AnswerTo<OpenedLetter> takeOne(PlayerData& player, const Letter& asked) {
  Mails mails = mailsOf(player);
  const auto mail = std::ranges::find(mails, asked.mailId, &Mail::id);
  if (mail == mails.end()) return kMailGone;
  if (!mail->waits()) return codes::kAlreadyDone;
  markTaken(player, *mail);
  keep(player, mails);
  return OpenedLetter{giveContent(player, *mail), writeFields(*mail)};
}

AnswerTo<OpenedLetters> takeMany(PlayerData& player, const SomeLetters& asked) {
  Mails mails = mailsOf(player);
  Mails taken;
  for (Mail& mail : mails) {
    const bool wanted = std::ranges::find(asked.mailIds, mail.id) != asked.mailIds.end();
    if (!wanted || !mail.waits() || !mail.isQuick(player.world())) continue;
    markTaken(player, mail);
    taken.push_back(mail);
  }
  if (taken.empty()) return kMailGone;
  keep(player, mails);
  Value rewards = Value::list();
  for (const Mail& mail : taken) append(rewards, giveContent(player, mail));
  return OpenedLetters{writeFields(taken), rewards};
}

Mail written(World& world, std::string_view id, Value customData, Value rewards) {
  const auto& row = world.config().row<MailTemplateRow>(id);
  // The letter goes out all the same, since there may be goods in it.
  if (row.id.empty()) Log("server").error("No such mail: {}", id);
  Mail mail;
  mail.mail = id;
  mail.time = now(world);
  mail.customData = std::move(customData);
  mail.rewards = rewards.isNull() ? Value(row.reward) : std::move(rewards);
  return mail;
}

void putIn(PlayerData& player, Mails letters) {
  Mails mails = mailsOf(player);
  for (Mail& mail : letters) {
    mail.id = player.secret(kLastMail).integer() + 1;
    player.secret(kLastMail) = mail.id;
    mails.insert(mails.begin(), std::move(mail));
  }
  if (player.online()) beginWhatWaits(mails, player.world());
  // The oldest that owes nothing goes first; when all do, one gives what it has.
  Mails crowdedOut;
  while (mails.size() > kMostMails) {
    auto spent = std::find_if(mails.rbegin(), mails.rend(), [](const Mail& old) { return !old.waits(); });
    if (spent == mails.rend()) crowdedOut.push_back(*(spent = mails.rbegin()));
    mails.erase(std::prev(spent.base()));
  }
  keep(player, mails);
  player.push(kPushMail, unread(player));
  for (const Mail& mail : crowdedOut) giveContent(player, mail);
}

/// Letters on their way to people who need not be there. None runs out in it.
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
    letters.push_back(std::move(mail));
    _isNew |= _server.isHere(roleId);
    if (letters.size() < kMostWaiting) return;
    if (PlayerData* owner = _server.player(roleId)) handOver(*owner);
  }

 private:
  struct Letters {
    // The oldest first
    Mails all;
    FIELDS(all)
  };
  void handOver(PlayerData& player) {
    const Letters* letters = _letters.find(player.roleId());
    if (!letters) return;
    Mails all = letters->all;
    _letters.erase(player.roleId());
    // In the bag of earlier versions their time had begun.
    for (Mail& mail : all) mail.expire = 0;
    putIn(player, std::move(all));
  }

  Server& _server;
  // By role id
  Kept<Letters> _letters;
  // Somebody who is here has got one.
  bool _isNew = false;
};

}  // namespace

void sendMail(PlayerData& player, std::string_view id, Value customData, Value rewards) {
  Mail mail = written(player.world(), id, std::move(customData), std::move(rewards));
  // Goods wait for who is away, however long that is. News grows old.
  if (!mail.waits()) begin(mail, player.world());
  putIn(player, {std::move(mail)});
}

void sendMail(Server& server, std::string_view roleId, std::string_view id, Value customData, Value rewards) {
  server.get<Postbag>().add(roleId, written(server.world(), id, std::move(customData), std::move(rewards)));
}

bool waitsInMail(PlayerData& player, std::string_view rewards) {
  return std::ranges::any_of(mailsOf(player),
                             [rewards](const Mail& mail) { return mail.waits() && mail.rewards.view() == rewards; });
}

namespace features {

void mailbox(Server& server) {
  server.handle(kAllMails, [](PlayerData& player) {
    // Whoever had only lost the line has not logged in again.
    beginWhatWaitsFor(player);
    return Letters{writeFields(mailsOf(player))};
  });
  server.handle(kReadMail, readOne);
  server.handle(kMailRewards, takeOne);
  server.handle(kAllMailRewards, takeMany);
  server.handle(kUnreadMails, unread);
  server.handle(kEnterMailbox, [](PlayerData&) { return GS_SUCCESS; });
  server.onNewPlayer([](PlayerData& player) { sendMail(player, "Mail001"); });
  server.onLogin(beginWhatWaitsFor);
  server.get<Postbag>();
}

}  // namespace features
}  // namespace qel
