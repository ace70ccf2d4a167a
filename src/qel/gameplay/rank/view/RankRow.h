#pragma once

#include <string>

namespace qel {

class Actor;
class BaseRankRecord;
class Node;

/// One row of any ranking, on a copy of "RankRow". Letters shrink with the rank, as on a playbill.
void fillRankRow(const Actor& screen, Node& row, const BaseRankRecord& record, const std::string& value);

/// "1 234", or a dash for who is not ranked.
std::string rankText(int rank);

}  // namespace qel
