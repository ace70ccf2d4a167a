/*
 * Looks up a list of timed events in the config and ties each entry to the figure's current
 * movement, which then calls `fire` with the name and parameters of each event.
 */
#include "qel/gameplay/common/SkillTimeline.h"

#include "config/ConfigReader.h"
#include "engine/Figure.h"

namespace qel {

namespace {

constexpr float kFramesPerSecond = 30;

}  // namespace

void bindSkillTimeline(ConfigReader& config, std::string_view model, Figure& figure,
                       std::function<void(const AnimationEvent&)> fire) {
  const Value* timeline = &config.getRecordById("SkillTimeline", std::string(model) + "_" + figure.animation());
  if (timeline->isNull()) timeline = &config.getRecordById("SkillTimeline", figure.movement());
  // An entry with "f" = 45 fires after 45 / 30 = 1.5 seconds. The callback copies `fire` but only
  // points at the events, so the config record must outlive the binding.
  for (const Value& frame : (*timeline)["events"].items())
    figure.atMoment(static_cast<float>(frame["f"].number()) / kFramesPerSecond, [events = &frame["evts"], fire] {
      for (const Value& event : events->items()) fire({event["e"].text(), event["d"]});
    });
}

}  // namespace qel
