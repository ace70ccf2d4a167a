#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/View.h"

namespace qel {

class BattleScreen;
class Client;

/// Prepares the prologue and plays it. Then comes the login.
inline constexpr View<> kGuideNoticeView{"GuideNoticeView"};
/// Whether the prologue shall be played: when nobody has played on this device yet, unless stories are switched off.
bool wantsPrologue(Client& client);

/// The guide book, which explains how fights work: the page `entry`, or the first one when that is empty or not open.
struct OpenGuideBook {
  std::string entry;
  FIELDS(entry)
};
inline constexpr View<OpenGuideBook> kGuideBookView{"GuideBookView"};

/// The ids of the tutorials that are due now. They begin by themselves once the player is at home.
std::vector<std::string> checkLevelUpGuide(Client& client);

/// Shows the prompts and stories that a guided battle asks for, for as long as its screen stands. `ended` runs after
/// the last story of a battle that nobody fights, such as the prologue.
void followGuide(Client& client, BattleScreen& battle, std::function<void()> ended = {});
/// Whether the fight at this point of the Play has a tutorial that the player still needs.
bool wantsGuide(Client& client, std::string_view pointId);
/// The fight whose guide explains the bar which runs after a card.
inline constexpr const char* kBarPoint = "M01P03";

}  // namespace qel
