/*
 * Offers the answers of one library as a row of cards and waits for a tap on one of them. speak()
 * collects the records, clones a card for each and lets them drop in. choose() stores the answer
 * in the story's variables, plays the farewell of the cards and then reports that it is done.
 * `_done` marks an open question: while it is set, the node takes touches and accepts one choice.
 */
#include "story/nodes/OptionNode.h"

#include <algorithm>
#include <vector>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

OptionNode::OptionNode(RootNode& scene, std::string id, const Config& config) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout(config.style.empty() ? "asset/ui/OptionDialogue.csb" : "asset/ui/Option2Dialogue.csb"));
  setVisible(false);
}

void OptionNode::speak(const Speak& args, ActionDefinition::Done done) {
  // Pixels by which each answer comes down, and seconds from one answer to the next.
  constexpr float kDrop = 260, kAfter = 0.08f;
  constexpr std::size_t kWide = 3;
  ConfigReader& config = client().world().config();
  std::vector<std::string> options;
  for (const std::string& id : config.getKeysOfTable("Option"))
    if (config.row<"Option">(id)["Lib"].view() == args.option) options.push_back(id);
  // Without answers nobody could tap, so the story goes on at once and the node stays as it is.
  if (options.empty()) return done();
  if (args.optionNums > 0) options.resize(std::min(options.size(), static_cast<std::size_t>(args.optionNums)));

  setVisible(true);
  _done = std::move(done);
  const Player& player = client().world().get<Player>();
  Node& row = child("options");
  row.removeChildren();
  // Up to three answers use the wide card, four or more the narrow one.
  const Node& card = child(options.size() > kWide ? "narrow" : "option");
  for (std::size_t i = 0; i < options.size(); ++i) {
    Node& holder = row.add(card.clone());
    holder.setVisible(true);
    Node& stick = holder.child("stick");
    if (Node* head = stick.find("head"))
      client().get<IconFactory>().showPlayer(*head, player.getHeadId(), player.getHeadFrame());
    // The cards fan out around the middle: three get -1, 0 and 1 and so turn by -2.2, 0 and 2.2,
    // while two turn by -1.1 and 1.1. The casts come before the subtraction, as unsigned numbers
    // can't go below 0.
    const float slant = static_cast<float>(i) - static_cast<float>(options.size() - 1) / 2;
    stick.setRotation(2.2f * slant);
    auto& button = stick.child<Button>("btn_option");
    button.child<Label>("text").setText(storyText(context(), options[i]));
    // The id is copied, because `options` ends with this method. The stick may be a reference,
    // because the button is inside it.
    button.keep(button.tapped().connect([this, id = options[i], &stick] { choose(id, stick); }));
  }
  adjustLayoutAround(row);
  // Ignores the rest of a burst of taps, which was meant to go on with the text.
  client().stage().protect(row);
  // The answers come from above, so that they don't hide the speaker.
  for (std::size_t i = 0; i < options.size(); ++i) {
    Node& stick = row.children()[i]->child("stick");
    // This has to follow the layout, since the drop ends where the layout put the stick. Each
    // starts 260 higher and moves down by the same 260.
    stick.setPosition(stick.position() + Vec2{0, kDrop});
    stick.run(sequence({delay(kAfter * static_cast<float>(i)), moveBy(0.35f, {0, -kDrop}).eased(Ease::outBack)}));
  }
}

void OptionNode::choose(const std::string& id, Node& chosen) {
  // A second tap during the farewell finds `_done` empty and changes nothing.
  if (!_done) return;
  // Pixels by which the other answers are pulled up.
  constexpr float kAway = 300;
  client().get<Audio>().play("Se_Click_Common_3");
  context().setVar("curOptionId", id);
  // The list keeps the earlier choices, while "curOptionId" holds just the latest.
  Value choices = context().getVar("option");
  choices.push(Value::map({{"select", id}}));
  context().setVar("option", choices);
  // The chosen card comes nearer, the others are pulled up.
  for (const auto& holder : child("options").children()) {
    Node& stick = holder->child("stick");
    stick.run(&stick == &chosen ? moveBy(0.2f, {0, -24}).eased(Ease::outBack)
                                : moveBy(0.3f, {0, kAway}).eased(Ease::inQuad));
  }
  // The wait of 0.55 seconds outlasts the longest movement, 0.3 seconds. `_done` is emptied right
  // here and not after the wait, so touches are let go at once.
  run(sequence({delay(0.55f), call([this, done = std::exchange(_done, {})] {
                  // Hiding comes before done(), which may lead to the next question and show the
                  // node again.
                  setVisible(false);
                  done();
                })}));
}

const ActionTable& OptionNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&OptionNode::speak)}};
  return kActions;
}

}  // namespace qel
