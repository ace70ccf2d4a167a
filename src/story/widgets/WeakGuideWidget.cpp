/*
 * Puts a tapping hand and a short text on a screen and keeps them at a target node. show sets the
 * target and places the hint once; from then on update follows the target, until a touch fades the
 * hint out.
 */
#include "story/widgets/WeakGuideWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "qel/base/Client.h"
#include "qel/base/CustomDataSystem.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "story/widgets/GuideWidget.h"

namespace qel {

namespace {

// Searches all levels below `screen`. It compares addresses and never reads `node`, so it may be
// asked about a target that is already destroyed.
bool contains(const Node& screen, const Node* node) {
  return std::ranges::any_of(screen.children(),
                             [node](const auto& child) { return child.get() == node || contains(*child, node); });
}

}  // namespace

WeakGuideWidget& WeakGuideWidget::show(Client& client, Node& screen, const Node& target, const Data& data) {
  constexpr int kOverAll = 200;
  auto& hint = screen.add(std::make_unique<WeakGuideWidget>(client, data), kOverAll);
  hint._target = &target;
  // Places the hint before its first frame; `_target` must be set by then.
  hint.update(0);
  return hint;
}

void WeakGuideWidget::showOnce(Client& client, std::string_view note, Node& screen, const Node& target,
                               const Data& data) {
  CustomDataSystem& notes = client.get<CustomDataSystem>();
  // Leaves before the note is written, so a hint held back by a tutorial doesn't count as shown.
  if (notes.has(PrefixType::kGlobal, note) || client.get<StoryDirector>().getGuideAgent().isGuiding()) return;
  notes.setValue(PrefixType::kGlobal, note, true);
  show(client, screen, target, data);
}

/// Looks for the target every frame, because the window may change its shape, and lists make their rows anew.
void WeakGuideWidget::update(float) {
  // Must come before any use of `_target`, which may be gone from the screen.
  setVisible(contains(*parent(), _target));
  if (!visible()) return;
  setPosition(parent()->fromWorld(_target->toWorld({_target->size().width / 2, _target->size().height / 2})));
  // The text is a child of the hint, so the hint's position is taken off. On a screen 1280 wide,
  // with a foot of 80 and the hint at {300, 500}, it goes to {340, -420}.
  if (_foot > 0) _words->setPosition(Vec2{parent()->size().width / 2, _foot} - position());
}

WeakGuideWidget::WeakGuideWidget(Client& client, const Data& data) : _foot(data.textFoot) {
  setName("weak_guide");
  needUpdates(true);
  Node& hand = add(loadLayout(GuideWidget::kLayout));
  hand.setPosition(data.guideAnimOffset.x, data.guideAnimOffset.y);
  _hand = std::make_unique<GuideWidget>(client, hand, GuideWidget::Data{});
  Node& words = add(loadLayout("asset/ui/WeakGuide.csb"));
  _words = &words;
  words.setTouchable(false).setPosition(data.textOffset.x, data.textOffset.y);
  words.child<Label>("bubble.text").setText(data.text);
  adjustLayout(words);
}

// Stands here because GuideWidget is only declared in the header, and the unique_ptr needs the
// whole type to delete it.
WeakGuideWidget::~WeakGuideWidget() = default;

bool WeakGuideWidget::onTouch(const Touch&) {
  run(sequence({fadeTo(0.15f, 0), removeSelf()}));
  return false;
}

}  // namespace qel
