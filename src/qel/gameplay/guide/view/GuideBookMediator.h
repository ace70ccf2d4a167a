#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/guide/model/GuideBook.h"

namespace qel {

class Figure;

/// The guide book: a list of its pages on the left, and the selected page on the right, with figures of heroes.
class GuideBookMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenGuideBook& data);
  void didFinishLaunching() override;

 private:
  void addCell(std::size_t index);
  void select(std::size_t index);
  void refreshCell(std::size_t index);
  void showPage();
  void showRecipes(const GuideBook::Entry& entry);
  void showHeroes();

  std::vector<GuideBook::Entry> _entries;
  std::size_t _selected = 0;
  std::vector<Node*> _cells;
  std::vector<Figure*> _heroes;
};

}  // namespace qel
