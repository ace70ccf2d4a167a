/*
 * Presents one reward as a hero: fills a card, lets the hero drop onto the stage, then unfolds the
 * card and shows the button by timers. enterWithData must have stored the data before
 * didFinishLaunching, which reads it to choose the hero and the timing. Accepted taps lead to
 * dismiss, and the callback waits for the removal.
 */
#include "qel/gameplay/hero/view/RecruitShowHeroMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/hero/view/HeroStageWidget.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"

namespace qel {

void RecruitShowHeroMediator::enterWithData(const ShowHero& data) {
  _data = data;
  onTap("btn_ok", [this] { dismiss(); });
  // The button is the only way on, so a tap anywhere counts for it.
  onTap(view(), [this] {
    // While the button is hidden, taps on the screen are ignored, so the entrance can't be cut
    // short by them.
    if (child("btn_ok").visible()) dismiss();
  });
  if (data.shownAgain) setText("btn_ok", text("Common_Next"));
  showCard();
}

// The code of the reward serves as the hero's id only where the field heroId is empty.
std::string RecruitShowHeroMediator::heroId() const {
  return _data.heroData.heroId.empty() ? _data.heroData.code : _data.heroData.heroId;
}

void RecruitShowHeroMediator::showCard() {
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(heroId());
  setText("card.name", hero.name);
  showStars(child("card.stars"), hero.star, hero.star, 34);
  view().child<Sprite>("card.role.type").setPicture(Pictures::icon(hero.type, 30));
  setText("card.role.name", text("HeroType_" + hero.type));
  setText("card.about", hero.roleDesc);
  const Value& words = world().config().row<"HeroProfile">("Model_" + heroId())["RebornBubble"];
  // Only the first phrase is shown. A hero without phrases gets an empty text, not an empty pair
  // of quotation marks.
  setText("card.words", words.empty() ? "" : "\u201C" + text(words.at(0).text()) + "\u201D");
  const Reward& reward = _data.heroData;
  // A type other than kHero means that the reward is goods in place of the hero; the card then
  // also tells their amount and name.
  const bool again = reward.type != RewardType::kHero;
  setText("card.title", text(again ? "Hero_WelcomeBack" : "Hero_Welcome"));
  child("card.again").setVisible(again);
  if (again)
    setText("card.again", text("Hero_CameAgain", Value::map({{"num", reward.amount},
                                                             {"name", world().get<RewardSystem>().getName(reward)}})));
}

void RecruitShowHeroMediator::didFinishLaunching() {
  get<Audio>().play("Se_Effect_Card_Hero");
  auto& stage = bindWidget<HeroStageWidget>("backgroundBG");
  stage.setHero(heroId());
  stage.dropIn();
  stage.view().setTouchable(false);
  Node& card = child("card");
  // A width of 0 hides the card while the hero comes down; after 0.5 seconds it unfolds sideways.
  card.setScale(Vec2{0, 1});
  constexpr float kEntrance = 0.5f, kUnfolding = 0.26f, kReading = 1;
  card.run(sequence({delay(kEntrance), scaleTo(kUnfolding, Vec2{1, 1}).eased(Ease::outBack)}));
  // The button appears late, so that the player first reads who has come; for a hero already owned it appears sooner.
  child("btn_ok").setVisible(false);
  const bool isNew = _data.heroData.type == RewardType::kHero;
  // The button of a new hero comes after 0.5 + 0.26 + 1 = 1.76 seconds, otherwise after 0.76, just
  // when the card is unfolded.
  after(kEntrance + kUnfolding + (isNew ? kReading : 0), [this] { child("btn_ok").setVisible(true); });
}

/// Runs the callback however the screen was closed.
void RecruitShowHeroMediator::onRemove() {
  if (_data.callback) _data.callback();
}

}  // namespace qel
