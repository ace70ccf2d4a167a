#pragma once

#include <memory>
#include <string>

namespace qel {

class Node;

/// The picture of something that lies on a patch.
std::unique_ptr<Node> elementPicture(const std::string& picture);
/// Adds a small tag to an element of the map. Its label "text" takes a number.
Node& addGridTag(Node& on, float height);

}  // namespace qel
