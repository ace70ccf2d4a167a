#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/hero/controller/ListedHero.h"

namespace qel {

/// All heroes there are, as cards. A tap leads to their own screen.
class HeroListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload& result) override;

 private:
  void refresh() { show(true); }
  void show(bool keepPlace);
  void fill(Node& card, const ListedHero& hero);
  void open(const ListedHero& hero);

  // a HeroType; "" for all.
  std::string _type;
  std::vector<ListedHero> _heroes;
  // The layout's template of which the list's cards are copies: "few" or "many".
  std::string_view _template;
};

}  // namespace qel
