#include "qel/gameplay/artifact/view/ArtifactShapeWidget.h"

#include <cmath>

#include "engine/Action.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"

namespace qel {
namespace {

/// Where the corner of a point lies, relative to the middle of the node.
Vec2 cornerOf(std::size_t index, std::size_t count, float radius) {
  const float angle = 1.5707963f - 6.2831853f * static_cast<float>(index) / static_cast<float>(count);
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

}  // namespace

void ArtifactShapeWidget::refresh(const Artifact& artifact, bool hasAnim) {
  const auto& points = artifact.getPointArray();
  const Vec2 middle{view().size().width / 2, view().size().height / 2};
  std::vector<float> shares;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const std::string name = "point" + std::to_string(i + 1);
    Node* found = view().find(name);
    // The card stands in a node of its own, which keeps it where this function puts it.
    if (!found) {
      found = &view().make<Node>().setName(name);
      found->add(child("shape_point").clone()).setVisible(true);
    }
    // Beside the artifact, never over it.
    const Vec2 end = cornerOf(i, points.size(), middle.y - 36);
    Node& point = found->setPosition(middle.x + end.x * 2.3f, middle.y + end.y);
    point.child<Label>("part").setText(text(points[i]->getName()));
    point.child<Label>("level").setText(std::to_string(points[i]->getLevel()) + "/" +
                                        std::to_string(points[i]->getMaxLevel()));
    shares.push_back(static_cast<float>(points[i]->getLevel()) / static_cast<float>(points[i]->getMaxLevel()));
  }
  const std::vector<float> before = _shares.size() == shares.size() ? _shares : shares;
  _shares = shares;
  if (!hasAnim) return draw(shares);
  // Runs on a child, because the popup may animate the whole widget meanwhile.
  Node& shape = child("shape");
  shape.stopActions();
  shape.run(progress(0.4f, [this, before, shares](Node&, float share) {
    std::vector<float> now(before);
    for (std::size_t i = 0; i < now.size(); ++i) now[i] += (shares[i] - before[i]) * share;
    draw(now);
  }));
}

void ArtifactShapeWidget::draw(const std::vector<float>& shares) {
  const Vec2 middle{view().size().width / 2, view().size().height / 2};
  std::vector<Vec2> way, frame;
  for (std::size_t i = 0; i <= shares.size(); ++i) {
    const std::size_t at = i % shares.size();
    const Vec2 end = cornerOf(at, shares.size(), middle.y - 84);
    const float share = 0.12f + 0.88f * shares[at];
    way.push_back({middle.x + end.x * share, middle.y + end.y * share});
    frame.push_back({middle.x + end.x, middle.y + end.y});
  }
  view().child<PaperString>("frame").setPoints(std::move(frame));
  view().child<PaperString>("shape").setPoints(std::move(way));
}

}  // namespace qel
