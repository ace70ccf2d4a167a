/*
 * Carries out the events with which a guided battle changes touch, time, sound, camera and light.
 * The name of an event picks a function from a table, which gets the stage and the event's data
 * and acts at once. Nothing is kept here between events, so whatever one changes lasts until
 * another event or other code changes it back.
 */
#include "qel/battle/view/GuideEffects.h"

#include <map>

#include "engine/Device.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"
#include "qel/battle/view/api.h"
#include "qel/utils/Audio.h"

namespace qel {

bool playGuideEffect(const GuideStage& stage, const RecordedEvent& event) {
  using Effect = void (*)(const GuideStage& stage, const Value& data);
  // Built once, at the first event. The lambdas capture nothing, as they have to become plain
  // function pointers.
  static const std::map<std::string_view, Effect> kEffects{
      {"TouchEnabled", [](auto& stage, const Value& data) { stage.battle.setTouchEnabled(data.boolean()); }},
      {"TimeScale", [](auto& stage, const Value& data) { stage.clock.setTimeFactor(data["timeScale"].number(1)); }},
      {"ResumeTime", [](auto& stage, const Value&) { stage.clock.setTimeFactor(1); }},
      {"HideEmeryEnergyBar", [](auto& stage, const Value&) { stage.rival.setVisible(false); }},
      {"PlayMusic",
       [](auto& stage, const Value& data) {
         const std::string_view sound = data["music"].view();
         // The prefix alone tells a sound effect from music. The cast is needed because both
         // branches must be void.
         sound.starts_with("Se_") ? void(stage.audio.play(sound)) : stage.audio.playMusic(sound);
       }},
      {"ResumeCarmera",
       [](auto& stage, const Value&) {
         stage.ground.camera().release();
         // The counterpart of the call in 1v1Scene.
         stage.ground.subGroundBlackCount();
       }},
      {"1v1Scene",
       [](auto& stage, const Value& data) {
         stage.ground.addGroundBlackCount(readFields<std::vector<std::string>>(data["lit"]));
       }},
      {"ChangeEnvironment",
       [](auto& stage, const Value& data) {
         // Any event other than Lightning gets the violet flash; the camera shakes alike for both.
         const bool lightning = data["event"].view() == "Lightning";
         stage.screen.flash(Color::hex(lightning ? 0xFFF6DF : 0xB978F5), lightning ? 110 : 90, lightning ? 0.3f : 0.8f);
         stage.ground.camera().shake(10);
       }},
      {"Vibrate", [](auto& stage, const Value& data) {
         // Without a duration it is 0.4. The shake doesn't depend on it.
         Device::vibrate(static_cast<float>(data["duration"].number(0.4)));
         stage.ground.camera().shake(14);
       }}};
  const auto effect = kEffects.find(event.name());
  // An unknown name changes nothing, and the caller can handle the event in another way.
  if (effect == kEffects.end()) return false;
  effect->second(stage, event.data());
  return true;
}

}  // namespace qel
