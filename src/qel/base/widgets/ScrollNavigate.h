#pragma once

namespace qel {

class Node;
class ScreenPart;
class ScrollView;

/// Shows `arrow` only while more of the list lies beyond its lower edge, for lists whose last row could be taken for
/// the end.
void bingArrowForScrollView(ScreenPart& screen, ScrollView& list, Node& arrow);

}  // namespace qel
