/*
 * Runs one share at a time through the platform's Sdk. A share passes the checks, marks the system
 * as busy and goes to the Sdk, which first reports the id of the share and later its end. The id
 * links the two answers: the caller's handler waits in _infos under it until onShareToSdk takes it
 * out. The busy mark and its start time are shared by these steps, and the end of a share clears
 * them. The reward is a separate request, which the caller makes after a success.
 */
#include <algorithm>
#include <stdexcept>

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "protocol/share.h"
#include "qel/base/Service.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/share/api.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {
namespace {

// Seconds after which a share that never ended is forgotten.
constexpr std::int64_t kShareTimeout = 10;

class ShareSevice : public Service {
 public:
  using Service::Service;
  void requestGetShareReward(const std::string& shareId, Answered answered) {
    send(protocol::share::kShareReward, {shareId}, std::move(answered));
  }
};

}  // namespace

ShareSystem::ShareSystem(Client& client) : Actor(client) { initShareSystem(); }

void ShareSystem::initShareSystem() {
  Sdk& sdk = get<Sdk>();
  // The Sdk holds a single handler, so one that is already set is kept.
  if (sdk.getShareHandler()) return;
  sdk.setShareHandler(bind([this](const SdkShareEnd& end) { onShareToSdk(end); }));
}

/// The key of this build in "ShareChannel": "device" without a publisher, where pictures are saved on the device.
std::string ShareSystem::source() const {
  const std::string& source = get<Sdk>().getSdkSource();
  return source.empty() ? "device" : source;
}

bool ShareSystem::isMatchedPlatform(const std::string& channelId) const {
  // The keys of "SDKParameter" are the sources that a channel supports. share() reads its
  // parameter under the same key, so it must ask this first.
  return world().config().row<"ShareChannel">(channelId)["SDKParameter"].contains(source());
}

bool ShareSystem::canShare() {
  if (!_sharing) return true;
  const std::int64_t now = world().get<TimeUtil>().now();
  // A share that began at second 100 still blocks at 109 and no longer at 110. The count then
  // starts again from now, while _sharing stays set.
  if (now - _lastStart >= kShareTimeout) {
    _lastStart = now;
    return true;
  }
  showTip("please waiting!");
  return false;
}

void ShareSystem::share(const std::string& channelId, const UserData& userData, GotId gotId, Done done) {
  Sdk& sdk = get<Sdk>();
  if (!sdk.canShare()) return showTip(text("12513"));
  if (!canShare()) return;
  if (channelId.empty()) throw std::logic_error("shareChannelId is nil!");
  if (!gotId) throw std::logic_error("customGetShareIdFunc is nil!");
  // With this switch the share succeeds at once, without the Sdk. Both callbacks run before
  // share() returns, and neither _sharing nor _infos is touched.
  if (world().get<GameConfigs>().has("shareTest")) {
    gotId({});
    if (done) done({.errorCode = "shareSuccess", .userData = userData});
    return;
  }
  const auto channel = world().config().row<"ShareChannel">(channelId);
  if (channel.isNull()) throw std::logic_error("shareChannelIdCfg is nil!");
  // An unknown channel is a mistake in the call and throws, but a channel for another platform
  // ends quietly, without a call of gotId or done.
  if (!isMatchedPlatform(channelId)) return;
  const auto& player = world().get<Player>();
  // The server's id is the part after the first underscore: "7_42" gives "42". Without an
  // underscore find() returns npos, npos + 1 wraps to 0, and the whole id is used.
  const std::string& rid = player.getRid();
  const ServerInfo* server = get<LoginSystem>().getCurServer();
  // Set before the call of the Sdk, because an answer that came during that call would clear the
  // mark, and setting it afterwards would block the next share.
  _sharing = true;
  _lastStart = world().get<TimeUtil>().now();
  sdk.share({.shareType = channelId,
             .title = userData.title,
             .msg = userData.msg,
             .picture = userData.screenShotFilepath,
             .serverName = server ? server->name : std::string(),
             .serverId = rid.substr(rid.find('_') + 1),
             .roleId = rid,
             .roleName = player.getNickName(),
             .shareSdkParam = channel["SDKParameter"][source()],
             .getShareIdFunc = bind([this, userData, gotId, done](const std::string& shareId) {
               // An id that is already waiting keeps its first entry, and the system is free
               // again.
               if (!_infos.try_emplace(shareId, Info{done, userData}).second) {
                 _sharing = false;
                 _lastStart = 0;
               }
               gotId(shareId);
             })});
}

void ShareSystem::onShareToSdk(const SdkShareEnd& end) {
  const auto known = _infos.find(end.shareId);
  // The entry is copied and erased, and the busy mark cleared, before the handler runs, so the
  // handler can begin another share. An unknown id gives an empty Info, which frees the system
  // without calling anybody.
  const Info info = known == _infos.end() ? Info() : known->second;
  if (known != _infos.end()) _infos.erase(known);
  _sharing = false;
  _lastStart = 0;
  if (info.handler)
    info.handler({end.errorCode, end.message, end.shareId, info.userData.screenShotFilepath, info.userData});
}

bool ShareSystem::isOffered(std::string_view kind, std::string_view heroId) const {
  const auto row = world().config().row<"ShareConfig">(kind);
  if (row.isNull() || !get<Sdk>().canShare()) return false;
  const Value &condition = row["Condition"], &rarities = condition["rarity"];
  const int rarity = world().config().row<HeroBaseRow>(heroId).rarity;
  const auto all = rarities.items();
  // Without a list of rarities this test is skipped; with one, the hero's rarity must be in it.
  if (!rarities.isNull() && std::ranges::find(all, Value(rarity)) == all.end()) return false;
  std::int64_t heroes = 0;
  // Counts the heroes of the main team over its waves. Waves of 3 and 2 heroes make 5, too few if
  // the row asks for 6.
  for (const auto& wave : world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
    heroes += static_cast<std::int64_t>(wave.size());
  return heroes >= condition["numberFirstReach"].integer();
}

void ShareSystem::openShareView(const std::string& kind, SharePoster poster) {
  static const std::map<std::string_view, View<SharePoster>> kPosters{{ShareId::kMonthSignIn, kShareMonthSignInView},
                                                                      {ShareId::kHomeTeam, kShareHomeTeamView},
                                                                      {ShareId::kCombatRank, kShareCombatRankView},
                                                                      {ShareId::kHero, kShareHeroView},
                                                                      {ShareId::kNewHero, kShareHeroView}};
  const auto found = kPosters.find(kind);
  if (found == kPosters.end()) return;
  // The kind replaces whatever shareId the caller has set, so that the view and the row of
  // "ShareConfig" fit together. The other fields pass unchanged.
  poster.shareId = kind;
  push(found->second, poster);
}

void ShareSystem::requestGetShareReward(const std::string& kind, std::function<void(const Value&)> done) {
  // Saves a request when no reward is left; done isn't called then, nor after a refused answer.
  if (world().get<Player>().getLeftShareRewardTimes() <= 0) return;
  get<ShareSevice>().requestGetShareReward(kind, [done](const Value& answer) {
    if (Service::succeeded(answer) && done) done(answer["data"]);
  });
}

}  // namespace qel
