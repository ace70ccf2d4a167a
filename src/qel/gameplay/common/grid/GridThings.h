#pragma once

#include <memory>
#include <string>

namespace qel {

class Node;

/// A node with the picture of an element.
std::unique_ptr<Node> elementPicture(const std::string& picture);
/// Adds a small tag to a node of the map, so many pixels above its middle. The tag's label "text" takes a number.
Node& addGridTag(Node& on, float height);

}  // namespace qel
