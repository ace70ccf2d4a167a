#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/View.h"

namespace qel {

class BattleScreen;
class Client;

/// Gets the prologue ready, and plays it: how the last act went wrong. Then comes the login.
inline constexpr View<> kGuideNoticeView{"GuideNoticeView"};
/// Whether somebody plays for the first time on this device, and would like to see it.
bool wantsPrologue(Client& client);

/// How things work, to read again: the first page, or the one that is asked for.
struct OpenGuideBook {
  std::string entry;
  FIELDS(entry)
};
inline constexpr View<OpenGuideBook> kGuideBookView{"GuideBookView"};

/// Tutorials for what has opened that the player has not seen. They begin by themselves once the player is at home.
std::vector<std::string> checkLevelUpGuide(Client& client);

/// Shows the prompts and stories that a guided battle asks for, for as long as its screen stands. `ended` runs after
/// the story with which a battle ends that nobody fights.
void followGuide(Client& client, BattleScreen& battle, std::function<void()> ended = {});
/// Whether the player still wants to be led through the fight at a point of the Play; never where no guide stands.
bool wantsGuide(Client& client, std::string_view pointId);
/// The fight whose guide explains the bar which runs after a card.
inline constexpr const char* kBarPoint = "M01P03";

}  // namespace qel
