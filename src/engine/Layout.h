#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "engine/Node.h"
#include "engine/Skin.h"

namespace qel {

/// Builds the nodes of a layout file: "asset/ui/BagView.csb" names BagView.json in data/asset/ui, whose README.md tells
/// how such files are written. `surface` is what the layout's texts stand on. Throws for a missing or broken file, and
/// names it.
std::unique_ptr<Node> loadLayout(std::string_view asset, Surface surface = Surface::Night);
std::unique_ptr<Node> buildLayout(const Value& description, std::string_view origin, Surface surface = Surface::Night);

bool hasLayout(std::string_view asset);

/// Sets the function that finds the words for the text keys of layouts. Without it the keys themselves are shown.
void setLayoutTexts(std::function<std::string(std::string_view key)> lookup);

// --- in AdjustLayout.cpp

/// Places everything in the node by its layout rules, at once. After a change of texts, sizes or visibility this
/// happens by itself at the end of the frame.
void adjustLayout(Node& node);
/// As adjustLayout(), but begins at the outermost parent that has layout rules, because the parents decide how large
/// the node may be. Call it before a list is scrolled to its end, which otherwise lies elsewhere after the layout.
void adjustLayoutAround(Node& node);
/// Sets the point of the parent at which the middle of the node stands, in place of what its layout file says.
void placeAt(Node& node, Vec2 point);

}  // namespace qel
