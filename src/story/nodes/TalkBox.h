#pragma once

#include <functional>
#include <string>

namespace qel {

class Client;
class Node;
class RichText;

// What the boxes share in which somebody talks.

/// Writes the words letter by letter. `ended` runs after the last one, unless somebody completes them before.
void typeInto(RichText& text, const std::string& words, std::function<void()> ended = {});
/// True when the tap was spent on completing the text.
bool completed(RichText& text);
void tapSound(Client& client);
/// The head of the speaker in a panel of such a name.
void showHead(Node& holder, const std::string& model);

}  // namespace qel
