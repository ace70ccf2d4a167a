#include "story/nodes/TalkBox.h"

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Client.h"
#include "qel/utils/Audio.h"
#include "story/StoryRecipes.h"

namespace qel {

namespace {
constexpr float kInterval = 0.03f;
constexpr int kTyping = 65536;
}  // namespace

void typeInto(RichText& text, const std::string& words, std::function<void()> ended) {
  text.setText(words);
  text.setVisibleCharacters(0);
  text.stopActionsByTag(kTyping);
  text.run(sequence({typeWriter(kInterval), call([ended = std::move(ended)] {
                       if (ended) ended();
                     })})
               .tagWith(kTyping));
}

bool completed(RichText& text) {
  if (text.visibleCharacters() < 0 || text.visibleCharacters() >= text.characters()) return false;
  text.stopActionsByTag(kTyping);
  text.setVisibleCharacters(-1);
  return true;
}

void tapSound(Client& client) { client.get<Audio>().play("Se_Click_Common_3"); }

void showHead(Node& holder, const std::string& model) {
  holder.removeChildren();
  if (!model.empty())
    holder.add(makePortrait(heroOfModel(model), holder.size().width))
        .setPosition(holder.size().width / 2, holder.size().height / 2);
}

}  // namespace qel
