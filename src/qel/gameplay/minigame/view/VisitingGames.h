#pragma once

#include <string>
#include <utility>

#include "qel/gameplay/minigame/api.h"

namespace qel {

class Client;
class MiniGameActivity;

inline constexpr View<OpenMiniGame> kProposalGameView{"ProposalGameView"};
inline constexpr View<OpenMiniGame> kBreakoutGameView{"BreakoutGameView"};
inline constexpr View<OpenMiniGame> kCircusGameView{"CircusGameView"};
inline constexpr View<OpenMiniGame> kSarvikGameView{"SarvikGameView"};
inline constexpr View<OpenMiniGame> kPlumberGameView{"PlumberGameView"};
/// The stalls of two of them, where one arrives who does not come from the wheel's card.
inline constexpr View<OpenMiniGame> kSarvikMainView{"sarvikActivityMainUiView"};
inline constexpr View<OpenMiniGame> kPlumberMainView{"PlumberMainView"};
inline constexpr Popup<> kRfCardView{"RfCardView"};

/// Rules in pictures, for who asks in the middle of a game.
inline constexpr Popup<> kPlumberRuleView{"PlumberRuleView"};
inline constexpr Popup<> kSarvikRuleView{"sarvikRuleView"};

/// The visit that a game's screen belongs to; null when it is over.
const MiniGameActivity* findVisit(World& world, std::string_view activityId);

/// The first and the last day of a visit, as screens write them.
std::pair<std::string, std::string> visitDays(const MiniGameActivity& visit);

/// The screens of the games that visit for some days, and of the daily pair of cards; and how each is entered.
void addVisitingGames(Client& client);

}  // namespace qel
