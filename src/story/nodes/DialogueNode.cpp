/*
 * Runs the spoken part of a scene. Puppets are children of the scene, and the story variable
 * "portraitIds" lists their ids. speak() lights up the speaker, chooses a box and stores the
 * pages, which next() writes one at a time through _words. A tap reaches completeText(), which
 * moves on to the next page or ends the text. The last page, the timeout and an empty text all
 * take _done out before they call it, so it runs at most once and may itself start another text.
 */
#include "story/nodes/DialogueNode.h"

#include <algorithm>
#include <cmath>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/StatisticSystem.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"
#include "story/nodes/BeamNode.h"

namespace qel {

namespace {
constexpr const char* kPortraitIds = "portraitIds";
}  // namespace

DialogueNode::DialogueNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)), _layout(addFilling(*this, loadLayout("asset/ui/PlotDialogue.csb"))) {
  hideBox({});
}

// --- puppets

void DialogueNode::addPortrait(const Portrait& args) {
  setVisible(true);
  // The edge hides the lower end of the puppets. Scenery has an edge of its own.
  child("edge").setVisible(getScene().getPlace().empty());
  // A puppet that is already in the scene stays as it is, and its id isn't listed twice.
  if (getScene().getChildById(args.id)) return;
  Value ids = context().getVar(kPortraitIds);
  ids.push(args.id);
  context().setVar(kPortraitIds, ids);
  getScene().addChild("Portrait", args.id, writeFields(args));
}

void DialogueNode::removePortrait(const Portrait& args) {
  Value others = Value::list();
  const Value ids = context().getVar(kPortraitIds);
  for (const Value& id : ids.items())
    if (id.view() != args.id) others.push(id);
  context().setVar(kPortraitIds, others);
  if (StageNode* portrait = getScene().getChildById(args.id)) getScene().removeChild(*portrait);
}

// Leaves out ids whose node is gone or isn't a PortraitNode, so the result holds no null pointers.
std::vector<PortraitNode*> DialogueNode::portraits() const {
  std::vector<PortraitNode*> found;
  const Value ids = context().getVar(kPortraitIds);
  for (const Value& id : ids.items())
    if (auto* portrait = dynamic_cast<PortraitNode*>(getScene().getChildById(id.view()))) found.push_back(portrait);
  return found;
}

void DialogueNode::clearPortraits() {
  // The loop runs over a separate list, so removing nodes doesn't disturb it. The ids are emptied
  // last, because portraits() needs them to find the puppets.
  for (PortraitNode* portrait : portraits()) getScene().removeChild(*portrait);
  context().setVar(kPortraitIds, {});
}

// If the first id belongs to no puppet, no portrait is set as speaking, nobody turns and the beam
// gets "". _speaker keeps that id all the same.
void DialogueNode::activeSpeakings(const std::vector<std::string>& speakings) {
  const std::vector<PortraitNode*> all = portraits();
  _speaker = speakings.empty() ? "" : speakings.front();
  const auto speaker = std::ranges::find_if(all, [this](auto* each) { return each->getId() == _speaker; });
  for (PortraitNode* portrait : all) {
    portrait->setSpeaking(speaker != all.end() && portrait == *speaker);
    if (speaker != all.end() && portrait != *speaker) portrait->lookAt((*speaker)->position().x);
  }
  getScene().beam().shineOn(speaker == all.end() ? "" : _speaker);
}

// --- words

ActionDefinition::Stop DialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  setVisible(true);
  if (!args.staticPoint.empty()) client().get<StatisticSystem>().send(args.staticPoint, "guideflow");
  // Without `speakings` the speaker of the text before stays. An empty list is different: it
  // leaves nobody speaking.
  if (args.speakings) activeSpeakings(*args.speakings);
  // Comes after activeSpeakings(), because the place of the name depends on _speaker, and before
  // next(), which writes into the _box chosen here.
  showBox(args);
  if (!args.audio.empty()) {
    Audio& audio = client().get<Audio>();
    // The number of the last sound is kept in a story variable, so that a new one cuts it off
    // instead of playing over it.
    if (const Value& before = context().getVar("guideAudio"); before.isNumber()) audio.stop(before.asInt());
    context().setVar("guideAudio", audio.play(args.audio));
  }
  _pages = args.content;
  _page = 0;
  _done = std::move(done);
  // A timer left from the text before would end this one too early, because its callback takes
  // whatever _done holds at that moment.
  _timeout.disconnect();
  if (args.duration > 0)
    _timeout = context().after(args.duration, [this] {
      if (const auto over = std::exchange(_done, {})) over();
    });
  if (!next())
    // There is nothing to read.
    if (const auto over = std::exchange(_done, {})) over();
  // Stopping forgets _done without calling it. Later taps then do nothing, because completeText()
  // and hits() both depend on it.
  return [this] {
    _timeout.disconnect();
    _done = {};
  };
}

/// Whether the speaker stands in the middle of the stage. A name at the side would seem to belong to another puppet.
bool DialogueNode::standsInTheMiddle(std::string_view portrait) const {
  const StageNode* speaker = getScene().getChildById(portrait);
  // The middle is less than 0.15 of the width away from the centre: a speaker at 0.4 counts, one
  // at 0.3 doesn't.
  return speaker && std::abs(speaker->position().x / RootNode::kSize.width - 0.5f) < 0.15f;
}

void DialogueNode::showBox(const Speak& args) {
  const bool narrated = args.location == "center";
  Node& speech = child("speech");
  Node& narration = child("narration");
  speech.setVisible(!narrated);
  narration.setVisible(narrated);
  _box = narrated ? &narration : &speech;
  const bool between = !narrated && args.speakings && standsInTheMiddle(_speaker);
  // For narration this is "center", which matches none of the three sides, so no name panel shows.
  const std::string under = between ? "middle" : args.location;
  for (const std::string side : {"left", "middle", "right"}) {
    Node& panel = speech.child(side + "_name_panel");
    panel.setVisible(side == under && !args.name.empty());
    panel.child<Label>(side + "_name").setText(storyText(context(), args.name));
  }
  // Narration returns before _opened is touched, so the first speech box still rises from below
  // when narration came earlier.
  if (narrated || std::exchange(_opened, true)) return;
  speech.stopActions();
  const Vec2 home = speech.position();
  speech.setPosition(home - Vec2{0, 190});
  speech.run(qel::moveTo(0.3f, home).eased(Ease::outBack));
}

bool DialogueNode::next() {
  // False means that no page is left, and the caller then has to end the text.
  if (_page >= _pages.size()) return false;
  auto& text = _box->child<RichText>("content_label");
  text.setText(storyMarkup(context(), _pages[_page++]));
  _words.write(text, _box->child("next_img"), [this] { setTalking(false); });
  setTalking(true);
  return true;
}

void DialogueNode::setTalking(bool talks) {
  if (auto* speaker = dynamic_cast<PortraitNode*>(getScene().getChildById(_speaker))) speaker->setTalking(talks);
}

bool DialogueNode::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && completeText()) tapSound(client());
  return true;
}

bool DialogueNode::completeText() {
  // The function given to tap() turns the page. With two pages, its first run shows the second
  // page and returns; its next run finds none left, stops the timer and ends the text.
  return _done && _words.tap([this] {
    if (next()) return;
    _timeout.disconnect();
    if (const auto over = std::exchange(_done, {})) over();
  });
}

void DialogueNode::hideBox(const Hide& args) {
  _words.complete();
  setVisible(false);
  // The old text must not come back when the next puppet enters.
  for (const char* box : {"speech", "narration"}) child(box).setVisible(false);
  getScene().beam().shineOn("");
  if (args.clearPortrait) clearPortraits();
}

void DialogueNode::reset() {
  hideBox({.clearPortrait = true});
  // Ignores the rest of a burst of taps, which was meant for the last text.
  client().stage().protect(client().stage().root());
}

const ActionTable& DialogueNode::table() {
  static const ActionTable kActions{{"addPortrait", actions::make(&DialogueNode::addPortrait)},
                                    {"removePortrait", actions::make(&DialogueNode::removePortrait)},
                                    {"clearProtrait", actions::make(&DialogueNode::clearPortraits)},
                                    {"speak", actions::make(&DialogueNode::speak)},
                                    {"hide", actions::make(&DialogueNode::hideBox)},
                                    {"reset", actions::make(&DialogueNode::reset)}};
  return kActions;
}

}  // namespace qel
