/*
 * Writes numbers as text and colours labels and pictures. The label functions choose a colour,
 * some of them by the surface that `surfaceUnder` finds around the label, and pass it to `colour`,
 * which applies it.
 */
#include "qel/gameplay/common/GameStyle.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "common/AmountText.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/DimLooks.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"

namespace qel::GameStyle {

std::string amountText(std::int64_t amount) { return qel::amountText(amount); }

// Zero counts as a rise and becomes "+0". A negative amount already brings its own minus.
std::string changeText(std::int64_t change) { return (change < 0 ? "" : "+") + amountText(change); }

std::string intNumToWord(int number) {
  constexpr std::array kWords = {"none",  "one",   "two",  "three", "four",   "five",  "six",
                                 "seven", "eight", "nine", "ten",   "eleven", "twelve"};
  // The table covers 0 to 12. A negative number fails the first test and is written in digits, so
  // the index stays within the table.
  return number >= 0 && number < static_cast<int>(kWords.size()) ? kWords[static_cast<std::size_t>(number)]
                                                                 : std::to_string(number);
}

Color getColor(int quality) { return Skin::quality(quality).top; }

namespace {
// Starts from the label's present style, so its outline and gradient settings stay as they were.
void colour(Label& label, Color color) {
  TextStyle style = label.style();
  style.color = color;
  label.setStyle(style);
}

/// The surface on which a node is drawn: that of the nearest panel or button around the node.
Surface surfaceUnder(const Node& node) {
  // The search starts at the parent, so a label must already hang in its panel or button when it
  // is coloured; otherwise it gets the colour for Night. Panels with an empty look are passed over
  // in favour of what lies further out.
  for (const Node* around = node.parent(); around; around = around->parent()) {
    if (const auto* button = dynamic_cast<const Button*>(around)) return button->surface();
    if (const auto* panel = dynamic_cast<const Panel*>(around); panel && !panel->look().empty())
      return panel->surface();
  }
  return Surface::Night;
}

/// Makes a colour darker on light panels and lighter on dark ones. Dull colours would look disabled, and light ones
/// can't be read on a light panel.
void colourLegibly(Label& label, Color color) {
  const bool lit = surfaceUnder(label) == Surface::Lit;
  colour(label, color.mixed(Color::hex(lit ? 0x5B2A55 : 0xFFF4DE), lit ? 0.6f : 0.55f));
}
}  // namespace

void setQualityText(Label& label, int quality) { colourLegibly(label, getColor(quality)); }

void setCrossArenaGradeText(Label& label, int rankCatalog) {
  constexpr std::array kMedals = {0xC97F3Du, 0x8FB4D9u, 0xFF8A1Fu, 0xB978F5u};
  // The clamp keeps the index within 0 to 3: a family of 0 gets the first colour, and 5 gets the
  // fourth.
  colourLegibly(label, Color::hex(kMedals[static_cast<std::size_t>(std::clamp(rankCatalog, 1, 4) - 1)]));
}

void setCostText(Label& label, bool enough) {
  colour(label, Skin::text(enough ? "number" : "number bad", surfaceUnder(label)).color);
}

void setTrendText(Label& label, bool up) {
  colour(label, Skin::text(up ? "number good" : "number bad", surfaceUnder(label)).color);
}

void setClosed(Node& picture, bool closed) { picture.setColorTransform(closed ? kClosed : ColorTransform{}); }

void setUnowned(Node& hero, bool isUnowned) {
  constexpr ColorTransform kBlue{.mults = {0.5f, 0.54f, 0.62f, 1}, .offsets = {0.13f, 0.13f, 0.36f, 0}};
  hero.setGray(isUnowned).setColorTransform(isUnowned ? kBlue : ColorTransform{});
}

Color stringToColor(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  // Only six digits count, so "#FF8A6C80" reads like "#FF8A6C". The copy into a string is needed
  // because strtoul reads up to a null character, which a string_view needn't have. Text without
  // hex digits gives 0.
  return Color::hex(static_cast<std::uint32_t>(std::strtoul(std::string(text.substr(0, 6)).c_str(), nullptr, 16)));
}

}  // namespace qel::GameStyle
