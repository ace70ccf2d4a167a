#pragma once

#include <string>

namespace qel {

class Actor;
class BaseRankRecord;
class Label;
class Node;

/// Shows how many places a player has moved since yesterday; above 0 is up.
void showRankChange(Label& label, int change);

/// Fills one row of any ranking, on a copy of the layout "RankRow". The first places have larger letters.
void fillRankRow(const Actor& screen, Node& row, const BaseRankRecord& record, const std::string& value);
/// Adds the player's level to his portrait, in a row that fillRankRow has filled.
void showRankedLevel(Node& row, const BaseRankRecord& record);

/// "1 234", for example, or a dash for a player without a rank.
std::string rankText(int rank);

}  // namespace qel
