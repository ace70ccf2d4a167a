/*
 * Shows a card with place and time that drops in from above, stays to be read and leaves upwards,
 * and then reports done. If the script names another scenery, it changes before the card comes.
 */
#include "story/nodes/ChangeMapAnimNode.h"

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

ChangeMapAnimNode::ChangeMapAnimNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {
  setVisible(false);
  setTouchable(false);
}

void ChangeMapAnimNode::play(const Play& args, ActionDefinition::Done done) {
  // Seconds for which the card can be read, and the height in pixels from which it comes.
  constexpr float kRead = 1.7f, kAway = 460;
  // An empty name, or the place already shown, leaves the scenery alone.
  if (!args.bgRes.empty() && args.bgRes != getScene().getPlace()) getScene().setPlace(args.bgRes);
  // The card of an earlier play was only hidden, so it is removed here.
  removeChildren();
  setVisible(true);
  Node& card = add(loadLayout("asset/ui/StoryPlaceCard.csb"));
  card.child<Label>("place").setText(storyText(context(), args.placeName));
  card.child<Label>("time").setText(storyText(context(), args.time));
  adjustLayout(card);
  card.setAnchor({0.5f, 0.5f}).setPosition(0, kAway);
  // The whole way takes 0.42 + 1.7 + 0.25 = 2.37 seconds.
  card.run(sequence({qel::moveTo(0.42f, {0, 60}).eased(Ease::outBack), delay(kRead),
                     qel::moveTo(0.25f, {0, kAway}).eased(Ease::inQuad), call([this, done = std::move(done)] {
                       setVisible(false);
                       done();
                     })}));
}

const ActionTable& ChangeMapAnimNode::table() {
  static const ActionTable kActions{{"play", actions::make(&ChangeMapAnimNode::play)}};
  return kActions;
}

}  // namespace qel
