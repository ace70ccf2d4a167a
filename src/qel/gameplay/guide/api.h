#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/View.h"

namespace qel {

class BattleScreen;
class Client;

/// The screen that prepares the prologue, plays it, and then opens the login.
inline constexpr View<> kGuideNoticeView{"GuideNoticeView"};
/// Whether the prologue has to be played: only if nobody has played on this device yet, and stories are not switched
/// off.
bool wantsPrologue(Client& client);

/// Opens the guide book, which explains how fights work, at the page `entry`. If `entry` is empty or still locked, the
/// first page is shown.
struct OpenGuideBook {
  std::string entry;
  FIELDS(entry)
};
inline constexpr View<OpenGuideBook> kGuideBookView{"GuideBookView"};

/// The ids of the tutorials that are due now. One of them begins by itself once the player is on the home screen.
std::vector<std::string> checkLevelUpGuide(Client& client);

/// Shows the prompts and stories that the record of a battle asks for, until the battle's screen is closed. `ended` is
/// called after the last story of a battle that is only watched, such as the prologue.
void followGuide(Client& client, BattleScreen& battle, std::function<void()> ended = {});
/// Whether the fight at this point of the Play has a tutorial that the player still needs.
bool wantsGuide(Client& client, std::string_view pointId);
/// The point of the Play whose fight has a tutorial about the combo bar, which runs after a card.
inline constexpr const char* kBarPoint = "M01P03";

}  // namespace qel
