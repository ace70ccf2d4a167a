#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Geometry.h"

namespace qel {

class Label;
class Node;
enum class EquipRefineAttrShowType;

/// How the game writes and colours what every screen shows.
namespace GameStyle {

/// Writes an amount: "318 900", or "12.5M" from ten millions on.
std::string amountText(std::int64_t amount);
/// Writes a change of a number with its sign: "+12" or "-3".
std::string changeText(std::int64_t change);
/// Writes a number as a word, such as "seven"; from thirteen on in digits.
std::string intNumToWord(int number);

/// The light colour of a quality from 1 to 6, for names on dark cards.
Color getColor(int quality);
void setQualityText(Label& label, int quality);
/// Colours the name of a grade of the cross arena like the medal of its family, which is "RankCatalog" in
/// "CrossArenaRank".
void setCrossArenaGradeText(Label& label, int rankCatalog);
/// Colours a price: red when the player has too little.
void setCostText(Label& label, bool enough);
/// Colours a change: green when a value has risen, red when it has fallen.
void setTrendText(Label& label, bool up);

/// Dims the picture of something that opens later. The layout "ClosedTag.csb" on top of it says when.
void setClosed(Node& picture, bool closed);

/// Draws a hero in shades of blue, which means that the player doesn't have the hero yet. False restores the colours.
void setUnowned(Node& hero, bool isUnowned);

/// Reads a colour such as "#FF8A6C", which is always opaque.
Color stringToColor(std::string_view text);

}  // namespace GameStyle
}  // namespace qel
