/*
 * Keeps a sorted, bounded list of pointers to messages that Chat owns, along with a count of new
 * ones. Both ways of adding a message and the rebuilding of filters go through insert(), which
 * keeps the order, the limit and the absence of duplicates. Filters read their sources through the
 * owning Chat, so it must outlive its channels.
 */
#include "qel/gameplay/chat/model/ChatChannel.h"

#include <algorithm>

#include "qel/gameplay/chat/model/Chat.h"

namespace qel {
namespace {

constexpr int kCapacity = 200, kFlowCapacity = 20;

// Order goes by id, not by time, so a late message with a lower id still lands before the others.
bool earlier(const Message* a, const Message* b) { return a->getId() < b->getId(); }

}  // namespace

const std::map<std::string, ChatChannel::Rules>& filterRulesMap() {
  static const std::map<std::string, ChatChannel::Rules> kRules{
      {ChannelId::kTeamBattleFilter,
       {{ChannelId::kTeamBattle, true}, {ChannelId::kTeam, true}, {ChannelId::kSystem, false}}},
      {ChannelId::kHomeFilter,
       {{ChannelId::kWorld, true}, {ChannelId::kUnion, true}, {ChannelId::kCamp, false}, {ChannelId::kSystem, false}}},
  };
  return kRules;
}

// The rules are copied, so switching a source changes this channel alone, and a channel created
// again starts from the defaults.
ChatChannel::ChatChannel(std::string id, const Chat& owner) : _id(std::move(id)), _owner(owner) {
  const auto rules = filterRulesMap().find(_id);
  if (rules != filterRulesMap().end()) _rules = rules->second;
}

std::string_view ChatChannel::getType() const { return std::string_view(_id).substr(0, _id.find('-')); }

int ChatChannel::getCapacity() const { return getType() == ChannelType::kFlow ? kFlowCapacity : kCapacity; }

void ChatChannel::insert(const Message& message, bool isNew) {
  // Finds the first message whose id isn't lower, which is where a duplicate would be.
  const auto place = std::lower_bound(_messages.begin(), _messages.end(), &message, earlier);
  if (place != _messages.end() && *place == &message) return;
  _messages.insert(place, &message);
  // Drops the lowest id after inserting. In a full channel of 200, a message older than all the
  // others is therefore dropped at once.
  if (static_cast<int>(_messages.size()) > getCapacity()) _messages.erase(_messages.begin());
  // The count can't pass the size: a flow channel with 20 messages, all new, stays at 20 when
  // another comes.
  if (isNew) _newMessages = std::min(_newMessages + 1, static_cast<int>(_messages.size()));
}

void ChatChannel::addMessage(const Message& message, bool isOld) {
  insert(message, !isOld);
  _dirty = _dirty || isOld;
}

void ChatChannel::addMessage(std::string_view source, const Message& message) {
  // Channels that aren't filters have no rules, so they ignore this call.
  const auto rule = _rules.find(std::string(source));
  if (rule != _rules.end() && rule->second) insert(message, true);
}

void ChatChannel::refresh() {
  _dirty = false;
  if (getType() != ChannelType::kFilter) return;
  // Gathering from scratch also removes what has left a source or belongs to one now off. As
  // insert() drops the lowest id, the latest 200 remain whatever the order of the sources.
  _messages.clear();
  for (const auto& [source, on] : _rules)
    if (const ChatChannel* channel = on ? _owner.getChannel(source) : nullptr)
      for (const Message* message : channel->getMessages()) insert(*message, false);
  // Rebuilding adds nothing to the count but may leave fewer messages: 5 new with 3 left becomes
  // 3.
  _newMessages = std::min(_newMessages, static_cast<int>(_messages.size()));
}

void ChatChannel::clear() {
  _messages.clear();
  _newMessages = 0;
}

void ChatChannel::removeMessagesOf(std::string_view sender) {
  std::erase_if(_messages, [&](const Message* message) { return message->getSenderId() == sender; });
  _newMessages = std::min(_newMessages, static_cast<int>(_messages.size()));
}

std::pair<int, std::string> roomOf(std::string_view channelId) {
  static const std::map<std::string, int, std::less<>> kRooms{
      {ChannelId::kWorld, ChatRoomType::kWorld},
      {ChannelId::kUnion, ChatRoomType::kUnion},
      {ChannelId::kTeam, ChatRoomType::kTeam},
      {ChannelId::kSystem, ChatRoomType::kSystem},
      {ChannelId::kDateBattle, ChatRoomType::kDateBattle},
      {ChannelId::kCamp, ChatRoomType::kCamp},
      {ChannelId::kTeamBattle, ChatRoomType::kTeamBattle},
      {ChannelId::kTeamBattleFilter, ChatRoomType::kTeamBattle}};
  // Splits at the first "-" only, so the room id may contain more of them.
  if (const std::size_t dash = channelId.find('-');
      dash != std::string_view::npos && channelId.substr(0, dash) == ChannelType::kPrivate)
    return {ChatRoomType::kPrivate, std::string(channelId.substr(dash + 1))};
  const auto room = kRooms.find(channelId);
  // Ids not in the table, such as the home filter, send to the world room.
  return {room == kRooms.end() ? ChatRoomType::kWorld : room->second, {}};
}

void ChatChannel::modifyFilterRule(const std::string& source, bool on) {
  const auto rule = _rules.find(source);
  // Unknown sources are not added, and an unchanged switch saves the rebuilding.
  if (rule == _rules.end() || rule->second == on) return;
  rule->second = on;
  refresh();
}

}  // namespace qel
