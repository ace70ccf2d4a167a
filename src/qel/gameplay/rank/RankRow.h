#pragma once

#include <string>

namespace qel {

class Actor;
class BaseRankRecord;
class Label;
class Node;

/// How far somebody has moved since yesterday, up or down.
void showRankChange(Label& label, int change);
/// How far the player's own of the ranked hero has grown; nothing in rankings of players.
void showRankedHero(const Actor& screen, Label& label, const BaseRankRecord& record);

/// One row of any ranking, on a copy of "RankRow". Letters shrink with the rank, as on a playbill.
void fillRankRow(const Actor& screen, Node& row, const BaseRankRecord& record, const std::string& value);
/// The player's, on the head of a row that is filled.
void showRankedLevel(Node& row, const BaseRankRecord& record);

/// "1 234", or a dash for who is not ranked.
std::string rankText(int rank);

}  // namespace qel
