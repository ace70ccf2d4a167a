/*
 * Turns requests for a player's card, a hero on it or a like into questions to the Service, and
 * acts when the answers come. Cards can be asked for directly or by EVT_SHOW_PLAYER_INFO, and both
 * ways meet in tryEnterInfoView. The popup opens in the answer's callback, not at the call.
 */
#include "qel/gameplay/playerinfo/PlayerInfoSystem.h"

#include "protocol/playerinfo.h"
#include "qel/base/Service.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

using namespace protocol::playerinfo;

PlayerInfoSystem::PlayerInfoSystem(Client& client) : Actor(client) {
  // The event carries no style, so cards opened this way use the default options.
  mapEvent<PlayerAsked>(EVT_SHOW_PLAYER_INFO, [this](const PlayerAsked& asked) {
    tryEnterInfoView(asked.showType, asked.rid, asked.extraData);
  });
}

void PlayerInfoSystem::tryEnterInfoView(const std::string& showType, const std::string& rid, const Value& extra,
                                        ShowPlayerInfo::Style options) {
  // "groupArena" is no type of its own for the popup: it becomes kArena with isGroupArena set. An
  // empty type becomes kCommon.
  const bool group = showType == "groupArena";
  ShowPlayerInfo show{.record = {},
                      .showType = group              ? PlayerInfoShowEvn::kArena
                                  : showType.empty() ? PlayerInfoShowEvn::kCommon
                                                     : showType,
                      .isGroupArena = group,
                      .extraData = extra,
                      .style = options};
  // The request carries showType as the caller gave it, not the mapped one. The lambda is mutable
  // because it fills in its own copy of `show` and then moves it into the popup.
  get<Service>().ask(kPlayerInfo, {.rid = rid, .showType = showType, .themeId = extra["themeId"].text()},
                     [this, show](const PlayerCard& card) mutable {
                       show.record = writeFields(card);
                       popup(kPlayerInfoView, std::move(show));
                     });
}

void PlayerInfoSystem::showHero(const std::string& heroId, const Value& owner, const std::string& showType,
                                const Value& extra) {
  get<Service>().ask(
      kPlayerHero, {.rid = owner["rid"].text(), .heroId = heroId, .type = showType, .themeId = extra["themeId"].text()},
      [this, owner](const Written<ShownHero>& hero) { showHeroOf(*this, hero, owner); });
}

void PlayerInfoSystem::requestPraisePlayer(const std::string& rid, std::function<void(int)> done) {
  // `done` is called without a check, so callers must pass a function that isn't empty.
  get<Service>().ask(kPraisePlayer, {.rid = rid},
                     [done = std::move(done)](const Likes& likes) { done(likes.praiseNum); });
}

}  // namespace qel
