#include "common/Log.h"
#include "engine/Stage.h"
#include "qel/base/GuideTargets.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/view/BattleModel.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/guide/api.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

constexpr const char* kCardKey = "battle.card";

/// Of the hero that is meant, or of the first who has one: a card, or the portrait that fires the showpiece.
Node* controlOf(BattleScreen& battle, const record::StartGuide& prompt) {
  const bool unique = prompt.style == "unique";
  for (const BattleRoleModel& role : battle.model().roles()) {
    if (!role.standing() || (!prompt.hero.empty() && role.proto != prompt.hero)) continue;
    if (!unique && role.cards().empty()) continue;
    if (Node* control = battle.find(role.id, unique ? "unique" : role.cards().front().id)) return control;
  }
  return nullptr;
}

/// As a finger does it.
void touch(Stage& stage, Vec2 at) {
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({.id = 77, .phase = phase, .at = at});
}

void prompt(Client& client, BattleScreen& battle, const record::StartGuide& prompt) {
  GuideAgent& agent = client.get<StoryDirector>().getGuideAgent();
  if (agent.isGuiding()) return;  // nobody reads two things at once
  if (!prompt.style.empty()) {
    Node* control = controlOf(battle, prompt);
    if (!control) return;
    client.guideTargets().setClickEnv(kCardKey, *control,
                                      [&client, control] { touch(client.stage(), control->worldBounds().center()); });
  }
  battle.pause();
  const auto resume = dynamic_cast<Owner&>(battle).bind([&battle](StoryContext*) { battle.resume(); });
  agent.play({prompt.fileName}, resume);  // whoever left in the middle is led through the whole of it again
}

void tell(Client& client, BattleScreen& battle, const record::StartStory& story, const std::function<void()>& ended) {
  battle.pause();
  client.get<StoryDirector>().getStoryAgent().play(
      {story.story}, dynamic_cast<Owner&>(battle).bind([&battle, ended, last = story.enterLogin](StoryContext*) {
        last&& ended ? ended() : battle.resume();
      }));
}

}  // namespace

void followGuide(Client& client, BattleScreen& battle, std::function<void()> ended) {
  dynamic_cast<Owner&>(battle).keep(battle.guided().connect([&client, &battle, ended](const RecordedEvent& event) {
    if (const auto* guide = event.as<record::StartGuide>()) return prompt(client, battle, *guide);
    if (const auto* story = event.as<record::StartStory>()) return tell(client, battle, *story, ended);
    Log("battle").warn("Nobody knows the event {} of a guide", event.name());
  }));
}

bool wantsGuide(Client& client, const std::string& guide) {
  const GuideAgent& agent = client.get<StoryDirector>().getGuideAgent();
  return !guide.empty() && !agent.isOff() && !agent.isSaved(guide);
}

}  // namespace qel
