/*
 * Runs the stories that a point's config row names. Those around a fight go through play(), which
 * changes the music and then calls the given continuation, so the caller's flow depends on that
 * call. The dialogue inside a battle instead pauses the battle and resumes it at its end.
 */
#include "qel/gameplay/stage/controller/StageStories.h"

#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/nodes/BattleDialogueNode.h"

namespace qel {

void StageStories::beforeFight(const BaseStagePoint& point, std::function<void()> then) {
  play(point, "enter", std::move(then));
}

void StageStories::afterVictory(const BaseStagePoint& point, std::function<void()> then) {
  play(point, "win", std::move(then));
}

void StageStories::play(const BaseStagePoint& point, const char* when, std::function<void()> then) {
  const Value& link = point.getConfig()["StoryLink"];
  const auto names = readFields<BaseStoryAgent::Names>(link[when]);
  StoryAgent& agent = get<StoryDirector>().getStoryAgent();
  // `then` must be called even without a story, or the fight or its result would never follow.
  if (names.empty()) return then();
  const auto prepare = [this, music = link["music"].text()](StoryContext&) { get<Audio>().playMusic(music); };
  agent.trigger(names, bind([this, then = std::move(then)](StoryContext* played) {
                  // The scene's music is put back only if the story agent returns a context;
                  // `then` runs in either case.
                  if (played) get<Audio>().playMusic(client().scene().getCurrentMusicId());
                  then();
                }),
                prepare);
}

void StageStories::insideFight(const BaseStagePoint& point, BattleScreen& battle) {
  const std::string name = point.getConfig()["BattleStory"]["enter"].text();
  // This return has to come before pause(), because here only the end of a dialogue resumes the
  // battle.
  if (name.empty()) return;
  battle.pause();
  // Seconds that a line stays when the battle plays by itself, since nobody may be there to tap; 0 waits for a tap.
  const double lineSeconds = battle.playsItself() ? 8 : 0;
  const auto prepare = [lineSeconds](StoryContext& context) {
    context.setVar(BattleDialogueNode::kLineSeconds, lineSeconds);
  };
  // The battle's screen may be closed before the dialogue ends.
  get<StoryDirector>().getStoryAgent().trigger(
      {name}, dynamic_cast<Owner&>(battle).bind([&battle](StoryContext*) { battle.resume(); }), prepare);
}

}  // namespace qel
