/*
 * Keeps nodes on a field in step with the numbered things of a game by marking and sweeping. `at`
 * makes a node for a new number and marks it; `sweep` drops what was not marked and takes the
 * other marks off. So `at` has to be called again for each living thing before the next `sweep`.
 */
#include "qel/gameplay/minigame/view/FieldThings.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"

namespace qel {

Node* FieldThings::find(int number) const {
  const auto found = _things.find(number);
  return found == _things.end() ? nullptr : found->second.node;
}

void FieldThings::sweep(const std::function<void(int, Node&)>& leaves) {
  for (auto it = _things.begin(); it != _things.end();) {
    if (std::exchange(it->second.seen, false)) {
      ++it;
      continue;
    }
    // The number is forgotten even while `leaves` still animates the node, so a later `at` with
    // the same number makes a new node.
    leaves ? leaves(it->first, *it->second.node) : it->second.node->remove();
    it = _things.erase(it);
  }
}

void FieldThings::clear() {
  for (const auto& [number, thing] : _things) thing.node->remove();
  _things.clear();
}

void onPressed(Node& field, const MiniGameHost& host, std::function<void(Vec2)> pressed) {
  field.keep(field.touched().connect([&host, pressed = std::move(pressed)](Node&, const Touch& touch) {
    if (touch.phase == Touch::Phase::Began && host.isPlaying()) pressed(touch.at);
  }));
}

void popScore(Node& field, Vec2 at, std::string_view text, std::string_view praise) {
  // A node of its own around the layout, so that only the actions below move it.
  Node& star = field.add(std::make_unique<Node>(), 200);
  Node& paper = star.add(loadLayout("asset/ui/MiniGameScore.csb"));
  // Keeps the whole star inside the field, also for a hit at its edge.
  const Size free = field.size(), half{paper.size().width / 2, paper.size().height / 2};
  // On a field 600 wide, a paper 200 wide moves x = 30 to 100. A field no wider than the paper is
  // left out, because clamp needs its lower bound not to exceed the upper one.
  if (free.width > 2 * half.width) at.x = std::clamp(at.x, half.width, free.width - half.width);
  star.setPosition(at).setScale(0.3f).setTouchable(false);
  paper.setPosition(-paper.size().width / 2, -paper.size().height / 2);
  star.child<Label>("text").setText(text);
  star.child<Label>("praise").setText(praise);
  star.run(sequence({scaleTo(0.16f, 1).eased(Ease::outBack), delay(0.4f),
                     together({moveBy(0.2f, {0, 40}), scaleTo(0.2f, 0.2f)}), removeSelf()}));
}

}  // namespace qel
