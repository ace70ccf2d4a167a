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

/// "318 900"; from ten millions on "12.5M".
std::string amountText(std::int64_t amount);
/// "+12" or "-3".
std::string changeText(std::int64_t change);
/// "seven"; from thirteen on in digits.
std::string intNumToWord(int number);

/// The light tone of a quality from 1 to 6, for names on night cards.
Color getColor(int quality);
void setQualityText(Label& label, int quality);
/// A grade of the World Stage, in the tone of its family's medal: "RankCatalog" of "CrossArenaRank".
void setCrossArenaGradeText(Label& label, int rankCatalog);
/// What the player can't pay stands in red.
void setCostText(Label& label, bool enough);
/// Up in green, down in red.
void setTrendText(Label& label, bool up);

/// Dims the picture of something that opens later. The layout "ClosedTag.csb" on top of it says when.
void setClosed(Node& picture, bool closed);

/// Draws a hero in shades of blue, as one whom the player doesn't have yet.
void setUnowned(Node& hero, bool blue);

/// "#FF8A6C", opaque.
Color stringToColor(std::string_view text);

}  // namespace GameStyle
}  // namespace qel
