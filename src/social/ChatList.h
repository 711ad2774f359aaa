// A conversation in a scroll view, the latest message at its lower end. The rows of a long one are made a few at a
// time, the latest first, so that it opens at once; between messages that lie apart stands the time.
//
//     scroll
//       chatList: ChatList+column *x at=bottom
//         timeSeperatorPrefab: template
//           timeMarker
//
//     chatList->Init(context, 5, ChatList::MakeRow::To<&ChatPopup::AddRow>(this));
//     chatList->Show(lines);   // in the order of their times
//     void ChatPopup::AddRow(const ChatLine& line, Object& parent) { template.Instantiate(&parent)->Init(...); }
#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "social/ChatElement.h"

struct ChatLine {
    int64_t timeMs = 0;
    std::string id;  // for whoever makes its row
};

class ChatList final : public Component {
    UI_COMPONENT(ChatList, Component)
public:
    using MakeRow = Callback<const ChatLine&, Object&>;

    void Init(GlobalContext& context, int minsBetweenChatMarkers, MakeRow makeRow);
    void Show(std::vector<ChatLine> lines);
    void Append(const ChatLine& line, bool isOwn);  // what others say does not move a player who reads further up
    void Remove(Object& row);                       // and the time above it, when that stands for nothing else

private:
    struct Entry {
        ChatLine line;
        int64_t markerMs = 0;  // the time above it; 0: none
    };
    bool NeedsMarker(int64_t timeMs);
    void Add(const Entry& entry, bool isHistory);
    Routine AddHistory();
    void GoToBottomOfChat();

    Template<TribeChatTimeSeperator> timeSeperatorPrefab;

    Ref<GlobalContext> globalContext;
    MakeRow make;
    int64_t msBetweenMarkers = 0, lastTimeForSeperator = 0;
    std::vector<Entry> history;  // without a row yet
    RoutineHandle adding;
};
