#pragma once

#include <string>
#include <string_view>

namespace qel {

class EditBox;
class Node;
class ScreenPart;

/// Tells whoever writes a forbidden word into the field, or more than fits.
void tellInputLimits(ScreenPart& screen, EditBox& field);

/// What code has put into the field is a suggestion: it makes room for whoever begins to write, and comes back when
/// nothing was written.
void makeRoomForWriters(ScreenPart& screen, EditBox& field);

/// Limits are told, and a text of nothing but forbidden words makes room for the one `before`, with the tip of that
/// key. Whoever wrote it goes on writing, and the button that would have handed it in doesn't hear that tap.
void refuseBadWords(ScreenPart& screen, EditBox& field, Node& button, std::string_view tip, std::string before = {});

}  // namespace qel
