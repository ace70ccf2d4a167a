/*
 * Builds one player's stand and fills rows with hero portraits. The constructor places step, rank,
 * figure and plate from the height in its data, sets the node's size from them and ends with
 * setStep(), which picks the step's pictures and the style of the name. A caller can therefore
 * light or dim a finished stand with setStep() alone. showHeads() needs no stand and works on the
 * row that it is given.
 */
#include "qel/gameplay/arena/view/ArenaStand.h"

#include <utility>

#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Skin.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"

namespace qel {
namespace {

constexpr float kStandScale = 0.76f;
// Pixels from the feet to the tallest hat.
constexpr float kHead = 158;

}  // namespace

void showHeads(Node& row, const std::vector<ArenaReport::Hero>& heroes, float size) {
  constexpr std::size_t kMost = 6;
  row.removeChildren();
  for (std::size_t i = 0; i < std::min(heroes.size(), kMost); ++i) row.add(makePortrait(heroes[i].id, size));
}

ArenaStand::ArenaStand(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  // Once it is laid out, a node stays where code puts it.
  qel::adjustLayout(view);
  // With a height of 60, the top piece starts at 54, the rank is centred at 30, the figure stands
  // at 63 and the plate begins at 218.
  const auto top = data.height - 6;
  child("step").setSize({child("step").size().width, data.height});
  const float middle = view.size().width / 2;
  child("step").setAnchor({0.5f, 0}).setPosition(middle, 0);
  child("stepTop").setAnchor({0.5f, 0}).setPosition(middle, top);
  child("rank").setAnchor({0.5f, 0.5f}).setPosition(middle, data.height / 2);
  child("figure").setPosition(middle, data.height + 3);
  child("plate").setAnchor({0.5f, 0}).setPosition(middle, data.height + kHead);
  setText("rank", data.rank);
  child("plate.note").setVisible(!data.note.empty());
  setText("plate.note.text", data.note);
  child("plate.club").setVisible(!data.club.empty());
  setText("plate.club", data.club);
  setText("plate.name", data.side.nickname);
  setText("plate.power", GameStyle::amountText(static_cast<std::int64_t>(data.side.combat)));
  auto figure = std::make_unique<Figure>(data.side.hero, kStandScale);
  // Only the player's own figure keeps its direction; those on plain and lit steps are mirrored.
  if (data.step != Step::Own) figure->setScale({-1, 1});
  figure->play("stand");
  child("figure").add(std::move(figure));
  qel::adjustLayout(view);
  // The node ends above the name, so that taps further up don't count.
  view.setSize({view.size().width, data.height + kHead + child("plate").size().height});
  setStep(data.step);
}

void ArenaStand::setStep(Step step) {
  const char* name = step == Step::Lit ? "stepLit" : step == Step::Own ? "stepOwn" : "step";
  view().child<Cutout>("step").setCutout(name);
  // Each step picture needs a partner whose name ends in "Top", such as "stepLit" and
  // "stepLitTop".
  view().child<Cutout>("stepTop").setCutout(std::string(name) + "Top");
  view().child<Label>("plate.name").setStyle(Skin::text(step == Step::Lit ? "20 gold center" : "20 center"));
}

}  // namespace qel
