/*
 * Fills a poster from its SharePoster data and turns it into a picture. Title, text and background
 * come from the row of "ShareConfig", the figures from the hero or the main team. The button to
 * keep it hides the buttons, waits, takes a screenshot and hands the file to ShareSystem; a
 * successful share leads to the request for the reward and its popup. _data must be set before the
 * other methods run, because they read it.
 */
#include "qel/gameplay/share/view/SharePosterMediator.h"

#include <algorithm>
#include <filesystem>

#include "config/ConfigReader.h"
#include "engine/Backdrop.h"
#include "engine/Device.h"
#include "legs/TimeUtil.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/rank/api.h"

namespace qel {

void SharePosterMediator::enterWithData(const SharePoster& data) {
  _data = data;
  const auto kind = world().config().row<"ShareConfig">(data.shareId);
  const auto& player = world().get<Player>();
  setText("title", text(kind.isNull() ? "ShareTitle" : kind["Title"].text()));
  setText("words", shareText());
  setText("player", text("Share_By", Value::map({{"name", player.getNickName()}, {"level", player.getLevel()}})));
  onTap("buttons.btn_keep", &SharePosterMediator::savePicture);
  // True for a hero whom the player owns. A poster can also show a hero who isn't in the list, and
  // then neither the rank nor the chat button is offered.
  const bool oneHero = !data.heroId.empty() && world().get<HeroList>().getHeroById(data.heroId);
  child("buttons.btn_rank").setVisible(oneHero && SystemKeeper(world()).isUnlock("Rank_Main"));
  onTap("buttons.btn_rank", [this] { push(kHeroRankView, {_data.heroId}); });
  // The team's poster, with an empty heroId, can be shown in the chat as well.
  child("buttons.btn_show")
      .setVisible((oneHero || data.heroId.empty()) && SystemKeeper(world()).isUnlock("Chat_System"));
  onTap("buttons.btn_show", [this] {
    const bool team = _data.heroId.empty();
    showChatShare(*this, team ? MessageType::kMainTeam : MessageType::kHero, Value::map({{"heroId", _data.heroId}}));
  });
  onTap("buttons.btn_back", [this] { dismiss(); });
  // The button is pointless with fewer than two styles. With three, taps lead from 0 to 1, 2 and
  // back to 0, because showPlace wraps the number.
  const bool styled = kind["Style"].size() > 1;
  child("buttons.btn_style").setVisible(styled);
  if (styled) onTap("buttons.btn_style", [this] { showPlace(_style + 1); });
  showPlace(0);
  showHeroes();
}

std::string SharePosterMediator::shareText() const {
  const auto kind = world().config().row<"ShareConfig">(_data.shareId);
  // A new hero's text names the hero and ignores the kind's own message and the number.
  if (_data.isNewHero) return text("Share_NewHero", Value::map({{"name", text(_data.heroId + "_Name")}}));
  return text(kind["Msg"].text(), Value::map({{"num", _data.number}}));
}

/// Shows the poster's background. Some kinds have several styles, each with its own background.
void SharePosterMediator::showPlace(std::size_t style) {
  static const std::map<std::string, const char*> kPlaces{
      {"Z001", "court"}, {"Z002", "jingjichang"}, {"Z003", "hefeng"}};
  const Value& styles = world().config().row<"ShareConfig">(_data.shareId)["Style"];
  // The test for an empty list avoids a remainder by zero. Four taps on three styles would
  // otherwise count on: here 3 % 3 gives 0 again.
  _style = styles.empty() ? 0 : style % styles.size();
  const auto place = kPlaces.find(styles.at(_style).text());
  Node& scenery = child("scenery");
  // The old background has to go first, or each change of style would add one more node.
  scenery.removeChildren();
  addFilling(scenery,
             std::make_unique<Backdrop>(place == kPlaces.end() ? "court" : place->second, Backdrop::View::Home));
}

void SharePosterMediator::showHeroes() {
  std::vector<std::string> heroes;
  if (!_data.heroId.empty()) heroes.push_back(_data.heroId);
  if (heroes.empty())
    for (const auto& wave : world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
      for (const auto& [place, hero] : wave) heroes.push_back(hero);
  // At most six figures are shown, the first ones in the order of the waves. The combat value
  // below sums up just these.
  if (heroes.size() > 6) heroes.resize(6);
  Node& stage = child("heroes");
  const bool alone = heroes.size() == 1;
  // Pixels between two heroes, if there is room.
  constexpr float kApart = 200;
  double combat = 0;
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    Figure& figure = stage.add(fittingFigure(heroes[i], alone ? 280 : 240, 2.1f));
    // Puts the row around the middle of the stage and narrows it when there is little room. Three
    // heroes on a width of 900 stand 200 apart, at 250, 450 and 650; six on 600 stand 100 apart,
    // from 50 to 550. Every second one is shifted by 34 and gets the lower z.
    const float step = std::min(kApart, stage.size().width / static_cast<float>(heroes.size()));
    const float place = static_cast<float>(i) - static_cast<float>(heroes.size() - 1) / 2;
    figure.setPosition(stage.size().width / 2 + step * place, i % 2 ? 34.0f : 0.0f).setZ(i % 2 ? 0 : 1);
    figure.play("win");
    // A hero whom the player doesn't own adds nothing, so a poster of him alone has a sum of 0 and
    // hides the number.
    if (const Hero* own = world().get<HeroList>().getHeroById(heroes[i])) combat += own->getCombat();
  }
  setText("combat.number", GameStyle::amountText(static_cast<std::int64_t>(combat)));
  child("combat").setVisible(combat > 0);
  // With one hero his name stands beside the number. A number without a name is the combat value of the whole team.
  child("combat.whose").setVisible(alone);
  if (alone) setText("combat.whose", text(heroes[0] + "_Name"));
}

/// Takes the picture without the buttons, which are hidden meanwhile.
void SharePosterMediator::savePicture() {
  if (client().folder().empty()) return showTip(text("12513"));
  // Hidden before the wait, which at 0.5 seconds outlasts the 0.4 seconds of a spark in
  // TouchSparks.
  child("buttons").setVisible(false);
  // Waits until the touch effect of the tap is over, because it would be in the picture, too.
  after(0.5f, [this] {
    const std::filesystem::path folder = std::filesystem::path(client().folder()) / "pictures";
    std::error_code ignored;
    // The error code keeps a failure from throwing inside the callback; what counts is the result
    // of the screenshot.
    std::filesystem::create_directories(folder, ignored);
    const std::string file =
        folder / ("lampside-" + TimeUtil::localDate("%Y-%m-%d-%H%M%S", world().get<TimeUtil>().now()) + ".png");
    const bool taken = Device::saveScreenshot(file);
    // Comes before the result is looked at, so the buttons return after a failure, too.
    child("buttons").setVisible(true);
    if (taken) return sharePicture(file);
    showTip(text("12513"));
  });
}

void SharePosterMediator::sharePicture(const std::string& file) {
  const auto kind = world().config().row<"ShareConfig">(_data.shareId);
  auto& shares = get<ShareSystem>();
  for (const Value& channel : kind["ShareChannel"].items()) {
    // The first channel that fits this platform gets the picture, and the loop ends there.
    if (!shares.isMatchedPlatform(channel.text())) continue;
    return shares.share(
        channel.text(), {.title = text(kind["Title"].text()), .msg = shareText(), .screenShotFilepath = file},
        [](const std::string&) {}, bind([this](const ShareSystem::Shared& shared) {
          // From here on the steps depend on each other: the tip and the request follow a success,
          // and the popup follows the answer with the rewards.
          if (!shared.succeeded()) return;
          showTip(text("Share_Kept", Value::map({{"file", shared.screenShotPath}})));
          get<ShareSystem>().requestGetShareReward(_data.shareId, bind([this](const Value& data) {
                                                     popup(kGetRewardView,
                                                           {.rewards = readFields<Rewards>(data["rewards"])});
                                                   }));
        }));
  }
}

}  // namespace qel
