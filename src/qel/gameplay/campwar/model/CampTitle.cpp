/*
 * Turns the camps' lists of title holders into a lookup by role id, and reads a title's name,
 * picture and effects from the GB_Titles constant by its id.
 */
#include "qel/gameplay/campwar/model/CampTitle.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"

namespace qel {

void CampTitle::syncTitle(const Camps& camps) {
  constexpr std::size_t kTitles = 3;
  _titles.clear();
  // The position in the list decides the title: the first role id gets "GBC_Title1", the third
  // "GBC_Title3", and later ones get none.
  for (const auto& [id, camp] : camps)
    for (std::size_t i = 0; i < camp.titleRids.size() && i < kTitles; ++i)
      _titles[camp.titleRids[i]] = "GBC_Title" + std::to_string(i + 1);
}

std::string CampTitle::getTitleByRidAndGroupId(std::string_view rid) const {
  const auto found = _titles.find(rid);
  return found == _titles.end() ? std::string() : found->second;
}

std::string CampTitle::getName(std::string_view title) const {
  return _world.strings().get(_world.config().constant("GB_Titles")[title]["Name"].view());
}

std::string CampTitle::getResTitle(std::string_view title) const {
  return _world.config().constant("GB_Titles")[title]["Picture"].text();
}

std::string CampTitle::getConfigArrAndDesc(std::string_view title) const {
  const Value& row = _world.config().constant("GB_Titles")[title];
  // An unknown title gives an empty text. Below, "custom" shows the first of its amounts, or "0"
  // without any.
  if (row.isNull()) return {};
  return TextTemplate(_world.strings().find(row["Desc"].view()).value_or(""))
      .stringify(row, {{"custom", [](const Value& amounts) { return amounts.empty() ? "0" : amounts.at(0).text(); }}});
}

}  // namespace qel
