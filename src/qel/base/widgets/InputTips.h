#pragma once

#include <string>
#include <string_view>

namespace qel {

class EditBox;
class Node;
class ScreenPart;

/// Shows a tip when somebody writes a forbidden word into the field, or more than fits.
void tellInputLimits(ScreenPart& screen, EditBox& field);

/// Treats a text that code has put into the field as a suggestion: what the player writes replaces it.
void treatAsSuggestion(ScreenPart& screen, EditBox& field);

/// Does what tellInputLimits does. Besides, when somebody ends with a text of nothing but forbidden words, the field
/// goes back to the text `before`, shows the tip with the key `tip` and keeps the keyboard. When the tap that
/// ended the writing was on `button`, the button ignores that tap.
void refuseBadWords(ScreenPart& screen, EditBox& field, Node& button, std::string_view tip, std::string before = {});

}  // namespace qel
