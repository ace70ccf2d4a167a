#include "common/Log.h"
#include "engine/Stage.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/StatisticSystem.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

constexpr const char* kCardKey = "battle.card";

/// Whether a prompt may ask for this card. If the prompt names a hero, the battle's script plays the card. Otherwise
/// the player must be able to play the card now: as the first of a combo, or for the style "next" as a later one, at
/// the perfect time.
bool fits(const record::StartGuide& prompt, const BattleModel& battle, const BattleRoleModel& role,
          const BattleRoleModel::Card& card) {
  if (!prompt.hero.empty()) return card.status == CardStatus::Normal;
  const BattlePlayerModel* player = battle.player(role.owner);
  if (!player || whyNotCard(battle, *player, role, card) != WhyNot::Nothing) return false;
  if (prompt.style != "next") return !player->combo.running;
  // Milliseconds from the edge of the perfect time, because the tap counts a moment later or earlier.
  constexpr double kInside = 100;
  return player->combo.running && gradeAt(battle, *player, battle.tapTime() - kInside) == ComboGrade::Perfect;
}

/// The node at which a prompt points: a card, or the portrait that starts the unique skill. The node belongs to the
/// hero whom the prompt names, or else to the first hero who has a fitting one. Null when there is none.
Node* controlOf(BattleScreen& battle, const record::StartGuide& prompt) {
  const BattleModel& model = battle.model();
  for (const BattleRoleModel& role : model.roles()) {
    if (!role.standing() || (!prompt.hero.empty() && role.proto != prompt.hero)) continue;
    std::vector<std::string> controls;
    if (prompt.style == "unique") controls.emplace_back("unique");
    for (const BattleRoleModel::Card& card : role.cards())
      if (prompt.style != "unique" && fits(prompt, model, role, card)) controls.push_back(card.id);
    for (const std::string& name : controls)
      if (Node* control = battle.find(role.id, name); control && control->shown()) return control;
  }
  return nullptr;
}

/// Taps this point of the screen as a player would.
void touch(Stage& stage, Vec2 at) {
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({.id = 77, .phase = phase, .at = at});
}

/// Whether the last tap has hit a card; with `prompt`, one that the prompt may ask for. A long touch doesn't count,
/// because the player wants to read the card.
bool hasTappedCard(const Stage& stage, BattleScreen& battle, const record::StartGuide* prompt = nullptr) {
  // Seconds since the tap at most, and seconds that a long touch lasts at least.
  constexpr float kLatest = 0.2f, kLongTouch = 0.4f;
  const Stage::Tap& tap = stage.lastTap();
  if (tap.age > kLatest || tap.held > kLongTouch) return false;
  for (const BattleRoleModel& role : battle.model().roles())
    for (const BattleRoleModel::Card& card : role.cards())
      if (const Node* node = battle.find(role.id, card.id);
          node && node->shown() && node->worldBounds().contains(tap.at))
        return !prompt || fits(*prompt, battle.model(), role, card);
  return false;
}

/// Plays tutorials and stories at the moments that the record of a battle names. The battle is paused meanwhile.
class BattleGuide {
 public:
  BattleGuide(Client& client, BattleScreen& battle, std::function<void()> ended)
      : _client(client), _battle(battle), _ended(std::move(ended)) {
    // A tutorial that has led to this fight ends here, because the fight has prompts of its own. It begins again
    // another time.
    if (GuideAgent& agent = client.get<StoryDirector>().getGuideAgent(); agent.isGuiding()) agent.stop();
    _listening = battle.guided().connect([this](const RecordedEvent& event) {
      if (const auto* guide = event.as<record::StartGuide>()) return prompt(*guide);
      if (const auto* story = event.as<record::StartStory>()) return playStory(*story);
      Log("battle").warn("Nobody knows the event {} of a guide", event.name());
    });
  }

 private:
  void prompt(record::StartGuide prompt);
  void letPlayerTapOtherCard(const record::StartGuide& prompt);
  void playStory(const record::StartStory& story);

  Client& _client;
  BattleScreen& _battle;
  const std::function<void()> _ended;
  Connection _listening, _waiting, _choosing;
};

void BattleGuide::prompt(record::StartGuide prompt) {
  GuideAgent& agent = _client.get<StoryDirector>().getGuideAgent();
  // The player is still reading another prompt.
  if (agent.isGuiding()) return;
  Node* control = nullptr;
  if (!prompt.style.empty()) {
    // Seconds since the last tap. A player who taps one card after another is not interrupted before the next tap.
    constexpr float kBetweenCards = 1;
    const bool isBusy = prompt.style == "next" && _client.stage().lastTap().age < kBetweenCards;
    control = isBusy ? nullptr : controlOf(_battle, prompt);
    // Without energy, or during the rival's combo, the player can't do what the prompt says. So the prompt is tried
    // again in the next frame, unless it names a hero: then the battle's script plays the card at this moment.
    if (!control && prompt.hero.empty())
      _waiting = _client.stage().scheduler().after(0, [this, prompt] { this->prompt(prompt); });
    if (!control) return;
    _client.guideTargets().setClickEnv(kCardKey, *control, [&client = _client, control, point = prompt.statisticPoint] {
      if (!point.empty()) client.get<StatisticSystem>().send(point, "guideflow");
      touch(client.stage(), control->worldBounds().center());
    });
  }
  _battle.pause(control);
  const bool isText = prompt.style.empty();
  const auto resume = dynamic_cast<Owner&>(_battle).bind([this, isText](StoryContext*) {
    _choosing.disconnect();
    _battle.resume();
    // The tap that has closed a text also plays the card below it.
    if (isText && hasTappedCard(_client.stage(), _battle)) touch(_client.stage(), _client.stage().lastTap().at);
  });
  // Plays the tutorial from its beginning, also when the player has left it in the middle before.
  agent.play({prompt.fileName}, resume);
  if (control && prompt.hero.empty())
    _choosing = _client.stage().tapped().connect([this, prompt] { letPlayerTapOtherCard(prompt); });
}

/// The prompt points at the first fitting card, but the player may tap any other fitting card. That ends the prompt and
/// plays the card that was tapped.
void BattleGuide::letPlayerTapOtherCard(const record::StartGuide& prompt) {
  if (!hasTappedCard(_client.stage(), _battle, &prompt)) return;
  _client.get<StoryDirector>().getGuideAgent().skipAll();
  Stage& stage = _client.stage();
  // Taps again in the next frame, because other listeners still have to hear of the present tap.
  _waiting = stage.scheduler().after(0, [&stage, at = stage.lastTap().at] { touch(stage, at); });
}

void BattleGuide::playStory(const record::StartStory& story) {
  _battle.pause();
  _client.get<StoryDirector>().getStoryAgent().play(
      {story.story},
      dynamic_cast<Owner&>(_battle).bind([&battle = _battle, ended = _ended, last = story.enterLogin](StoryContext*) {
        last&& ended ? ended() : battle.resume();
      }));
}

}  // namespace

void followGuide(Client& client, BattleScreen& battle, std::function<void()> ended) {
  dynamic_cast<Owner&>(battle).keep(Connection(std::make_shared<BattleGuide>(client, battle, std::move(ended))));
}

bool wantsGuide(Client& client, std::string_view pointId) {
  const BaseStagePoint* point = client.world().get<Stages>().getPointById(pointId);
  // After a victory at this point the player needs no tutorial, seen or not.
  if (!point || point->isPass()) return false;
  const std::string guide = point->getConfig()["StageGuide"].text();
  const GuideAgent& agent = client.get<StoryDirector>().getGuideAgent();
  return !guide.empty() && !agent.isOff() && !agent.isSaved(guide);
}

}  // namespace qel
