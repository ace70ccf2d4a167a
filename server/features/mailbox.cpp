// Letters: they are kept until they expire, and their goods are given once.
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
#include "server/core/Mail.h"
#include "server/core/StoredRecords.h"

namespace qel {
namespace {

using namespace protocol::mailbox;
namespace codes = protocol::develop;

// A secret of the player: all letters, the newest first.
constexpr const char* kMails = "mails";
// A secret of the player: the highest id of a letter so far.
constexpr const char* kLastMail = "mails.last";
// A secret of the player, set once letters of earlier versions are converted: goods that expired unseen begin their
// lifetime anew.
constexpr const char* kWaiting = "mails.waiting";
constexpr std::size_t kMostMails = 200;
// Letters for one player in the postbag, which is always in memory. With more they go into his mailbox, which isn't.
constexpr std::size_t kMostWaiting = 20;
constexpr std::int64_t kLifetime = 30LL * TimeUtil::kDaySeconds;

using Mails = std::vector<Mail>;

std::int64_t now(World& world) { return world.serverMillis() / 1000; }

/// The player's letters, without those that have expired.
Mails mailsOf(PlayerData& player) {
  auto mails = readFields<Mails>(std::as_const(player).secret(kMails));
  std::erase_if(mails, [time = now(player.world())](const Mail& mail) { return mail.hasExpired(time); });
  return mails;
}

/// Stores the player's letters. Expired ones with goods stay as far as there is room, because the date may be wrong,
/// and right again on another day.
void store(PlayerData& player, Mails mails) {
  for (Mail& old : readFields<Mails>(player.secret(kMails)))
    if (mails.size() < kMostMails && old.hasRewardsLeft() && old.hasExpired(now(player.world())) &&
        std::ranges::find(mails, old.id, &Mail::id) == mails.end())
      mails.push_back(std::move(old));
  std::ranges::sort(mails, std::greater(), &Mail::id);
  player.secret(kMails) = writeFields(mails);
}

/// Begins a letter's lifetime.
void beginLifetime(Mail& mail, World& world) {
  const std::int64_t lifetime = world.config().row<MailTemplateRow>(mail.mail).expireTime;
  mail.time = now(world);
  mail.expire = mail.time + (lifetime > 0 ? lifetime : kLifetime);
}

/// Begins the lifetime of letters that came while the player was away. It also begins anew for goods that came while
/// the clock was set far back: they would expire as soon as it is right again, and nobody would see them. True when
/// something has changed.
bool beginLifetimes(Mails& mails, World& world) {
  const std::int64_t today = now(world);
  // There is a letter of a later day, so the clock is set far back now, and waiting letters go on waiting.
  const bool isLongAgo =
      std::ranges::any_of(mails, [today](const Mail& mail) { return mail.time > today + TimeUtil::kDaySeconds; });
  std::int64_t latest = 0;
  bool begun = false;
  for (Mail& mail : std::views::reverse(mails)) {
    const bool wasLongAgo = mail.time + TimeUtil::kDaySeconds < latest;
    if (mail.time <= today) latest = std::max(latest, mail.time);
    if (mail.expire ? !(wasLongAgo && mail.hasRewardsLeft() && mail.hasExpired(today)) : isLongAgo) continue;
    beginLifetime(mail, world);
    begun = true;
  }
  return begun;
}

void beginLifetimesOf(PlayerData& player) {
  auto mails = readFields<Mails>(std::as_const(player).secret(kMails));
  const bool isFirst = std::as_const(player).secret(kWaiting).isNull();
  if (isFirst) {
    player.secret(kWaiting) = true;
    for (Mail& mail : mails)
      if (!mail.isRead && mail.hasRewardsLeft() && mail.hasExpired(now(player.world()))) mail.expire = 0;
  }
  if (beginLifetimes(mails, player.world()) || isFirst) player.secret(kMails) = writeFields(mails);
}

Unread unread(PlayerData& player) {
  const Mails mails = mailsOf(player);
  return {static_cast<int>(std::ranges::count_if(mails, &Mail::isNews))};
}

void markRead(PlayerData& player, Mail& mail) {
  mail.isRead = true;
  // After reading, a letter expires sooner, but not while it has goods to give.
  const std::int64_t rest = player.world().config().row<MailTemplateRow>(mail.mail).expireAfterRead;
  if (rest <= 0 || mail.hasRewardsLeft()) return;
  const std::int64_t until = now(player.world()) + rest;
  mail.expire = mail.expire ? std::min(mail.expire, until) : until;
}

void markTaken(PlayerData& player, Mail& mail) {
  mail.isReceived = true;
  markRead(player, mail);
}

/// Gives the goods of a letter. Call it after the mailbox is stored, because what arrives may bring another letter.
Value giveContent(PlayerData& player, const Mail& mail) {
  return mail.rewards.isText() ? give(player, mail.rewards.view()) : give(player, mail.rewards);
}

AnswerTo<ReadLetter> readOne(PlayerData& player, const Letter& asked) {
  Mails mails = mailsOf(player);
  const auto mail = std::ranges::find(mails, asked.mailId, &Mail::id);
  if (mail == mails.end()) return kMailGone;
  markRead(player, *mail);
  store(player, mails);
  return ReadLetter{writeFields(*mail)};
}

AnswerTo<OpenedLetter> takeOne(PlayerData& player, const Letter& asked) {
  Mails mails = mailsOf(player);
  const auto mail = std::ranges::find(mails, asked.mailId, &Mail::id);
  if (mail == mails.end()) return kMailGone;
  if (!mail->hasRewardsLeft()) return codes::kAlreadyDone;
  markTaken(player, *mail);
  store(player, mails);
  return OpenedLetter{giveContent(player, *mail), writeFields(*mail)};
}

AnswerTo<OpenedLetters> takeMany(PlayerData& player, const SomeLetters& asked) {
  Mails mails = mailsOf(player);
  Mails taken;
  for (Mail& mail : mails) {
    const bool wanted = std::ranges::find(asked.mailIds, mail.id) != asked.mailIds.end();
    if (!wanted || !mail.hasRewardsLeft() || !mail.isTakenWithAll(player.world())) continue;
    markTaken(player, mail);
    taken.push_back(mail);
  }
  if (taken.empty()) return kMailGone;
  store(player, mails);
  Value rewards = Value::list();
  for (const Mail& mail : taken) append(rewards, giveContent(player, mail));
  return OpenedLetters{writeFields(taken), rewards};
}

Mail makeMail(World& world, std::string_view id, Value customData, Value rewards) {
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

void putIntoMailbox(PlayerData& player, Mails letters) {
  Mails mails = mailsOf(player);
  for (Mail& mail : letters) {
    mail.id = player.secret(kLastMail).integer() + 1;
    player.secret(kLastMail) = mail.id;
    mails.insert(mails.begin(), std::move(mail));
  }
  if (player.online()) beginLifetimes(mails, player.world());
  // With too many letters, the oldest without goods is deleted. If all have goods, the oldest one's are given first.
  Mails crowdedOut;
  while (mails.size() > kMostMails) {
    auto spent = std::find_if(mails.rbegin(), mails.rend(), [](const Mail& old) { return !old.hasRewardsLeft(); });
    if (spent == mails.rend()) crowdedOut.push_back(*(spent = mails.rbegin()));
    mails.erase(std::prev(spent.base()));
  }
  store(player, mails);
  player.push(kPushMail, unread(player));
  for (const Mail& mail : crowdedOut) giveContent(player, mail);
}

/// Letters on their way to players who may be offline. No letter expires here.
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
    // The letters, the oldest first.
    Mails all;
    FIELDS(all)
  };
  void handOver(PlayerData& player) {
    const Letters* letters = _letters.find(player.roleId());
    if (!letters) return;
    Mails all = letters->all;
    _letters.erase(player.roleId());
    // In earlier versions the lifetime began in the postbag.
    for (Mail& mail : all) mail.expire = 0;
    putIntoMailbox(player, std::move(all));
  }

  Server& _server;
  // The letters by the role id of the player who gets them.
  StoredRecords<Letters> _letters;
  // Whether somebody who is online has got a letter.
  bool _isNew = false;
};

}  // namespace

void sendMail(PlayerData& player, std::string_view id, Value customData, Value rewards) {
  Mail mail = makeMail(player.world(), id, std::move(customData), std::move(rewards));
  // Only letters without goods can expire while the player is away.
  if (!mail.hasRewardsLeft()) beginLifetime(mail, player.world());
  putIntoMailbox(player, {std::move(mail)});
}

void sendMail(Server& server, std::string_view roleId, std::string_view id, Value customData, Value rewards) {
  server.get<Postbag>().add(roleId, makeMail(server.world(), id, std::move(customData), std::move(rewards)));
}

bool waitsInMail(PlayerData& player, std::string_view rewards) {
  return std::ranges::any_of(
      mailsOf(player), [rewards](const Mail& mail) { return mail.hasRewardsLeft() && mail.rewards.view() == rewards; });
}

namespace features {

void mailbox(Server& server) {
  server.handle(kAllMails, [](PlayerData& player) {
    // Lifetimes begin at the login, but a client that had only lost its connection hasn't logged in again.
    beginLifetimesOf(player);
    return Letters{writeFields(mailsOf(player))};
  });
  server.handle(kReadMail, readOne);
  server.handle(kMailRewards, takeOne);
  server.handle(kAllMailRewards, takeMany);
  server.handle(kUnreadMails, unread);
  server.handle(kEnterMailbox, [](PlayerData&) { return GS_SUCCESS; });
  server.onNewPlayer([](PlayerData& player) { sendMail(player, "Mail001"); });
  server.onLogin(beginLifetimesOf);
  server.get<Postbag>();
}

}  // namespace features
}  // namespace qel
