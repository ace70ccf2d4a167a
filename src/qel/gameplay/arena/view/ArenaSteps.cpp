#include "qel/gameplay/arena/view/ArenaSteps.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"

namespace qel {
namespace {

// The heights of the lowest and of the highest step, in pixels.
constexpr float kLowestStep = 46, kHighestStep = 152;

}  // namespace

void ArenaSteps::show(std::vector<Stander> all, const std::string& first) {
  for (const ArenaStand* stand : _stands) dispose(*stand);
  _stands.clear();
  _standers = std::move(all);
  Node& row = child("steps");
  row.removeChildren();
  for (std::size_t i = 0; i < _standers.size(); ++i) {
    const Stander& one = _standers[i];
    ArenaStand& stand =
        addWidget<ArenaStand>(row, {.side = one.side,
                                    .rank = one.rank,
                                    .height = kLowestStep + (kHighestStep - kLowestStep) * static_cast<float>(i) /
                                                                static_cast<float>(_standers.size()),
                                    .step = one.own ? ArenaStand::Step::Own : ArenaStand::Step::Plain,
                                    .note = one.note});
    stand.view().setName(one.own ? "me" : "enemy_" + std::to_string(i + 1));
    _stands.push_back(&stand);
    onTap(stand.view(), [this, own = one.own, rid = one.side.rid] { own ? _data.tapOwn() : choose(rid); });
  }
  // The light moves to a rival's step, so the steps need their places first.
  qel::adjustLayout(view());

  if (chosen()) return choose(_chosen);
  if (!first.empty()) return choose(first);
  // The next rival above is a good first choice: his place is better, and the player can probably beat him.
  const auto own = std::ranges::find_if(_standers, [](const Stander& one) { return one.own; });
  if (own != _standers.end() && own + 1 != _standers.end()) return choose((own + 1)->side.rid);
  if (own != _standers.end() && own != _standers.begin()) choose((own - 1)->side.rid);
}

const ArenaReport::Side* ArenaSteps::chosen() const {
  for (const Stander& one : _standers)
    if (!one.own && one.side.rid == _chosen) return &one.side;
  return nullptr;
}

void ArenaSteps::choose(const std::string& rid) {
  _chosen = rid;
  for (std::size_t i = 0; i < _standers.size(); ++i) {
    if (_standers[i].own) continue;
    const bool lit = _standers[i].side.rid == rid;
    _stands[i]->setStep(lit ? ArenaStand::Step::Lit : ArenaStand::Step::Plain);
    if (!lit) continue;
    Node& beam = child("beam");
    const float x = view().fromWorld(_stands[i]->view().worldBounds().center()).x;
    beam.stopActions();
    beam.run(moveTo(0.25f, {x, beam.position().y}).eased(Ease::sine));
    _data.choose(_standers[i].side);
  }
}

}  // namespace qel
