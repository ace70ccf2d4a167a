#include "qel/gameplay/hero/view/SectNewSectGetMediator.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

void SectNewSectGetMediator::enterWithData(const NewSect& data) {
  // Widths in design pixels, as in the layout: of one sect, and of the room for a row of them.
  constexpr float kSectWidth = 300, kRowWidth = 760;
  constexpr std::size_t kSectsPerRow = 4;
  get<SectSystem>().getSectListOj().setNewStatus(false);
  std::vector<std::string> ids = data.others;
  ids.insert(ids.begin(), data.sectId);
  for (const std::string& id : ids) addSect(id);
  const std::size_t count = child("main.books").children().size();
  if (count == 0) return after(0, [this] { close(); });
  const Sect* only = count == 1 ? get<SectSystem>().getSectById(data.sectId) : nullptr;
  setText("main.title",
          only ? text("Sect_BookText16", Value::map({{"sect", only->getName()}})) : text("Sect_NewSects"));
  child("main.books")
      .setScale(std::min(1.0f, kRowWidth / (kSectWidth * static_cast<float>(std::min(count, kSectsPerRow)))));
}

void SectNewSectGetMediator::addSect(const std::string& id) {
  notesOf(client()).set(id, true);
  const Sect* sect = get<SectSystem>().getSectById(id);
  if (!sect) return;
  Node& book = child("main.books").add(child("book").clone());
  book.setVisible(true);
  book.child<Label>("name").setText(sect->getName());
  // The icon has the number of the sect's id: "sect3" for "Sect_3".
  book.child<Sprite>("sign").setPicture(Pictures::icon("sect" + id.substr(id.find('_') + 1), 120));
}

}  // namespace qel
