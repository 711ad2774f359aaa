#include "social/ChatList.h"

#include "app/GlobalContext.h"
#include "engine/core/Milliseconds.h"
#include "engine/ui/ScrollView.h"

UI_TEMPLATE(ChatList, timeSeperatorPrefab)

void ChatList::Init(GlobalContext& context, int minsBetweenChatMarkers, MakeRow makeRow) {
    globalContext = &context;
    make = std::move(makeRow);
    msBetweenMarkers = minsBetweenChatMarkers * MinuteMS;
}

// A marker stands for all that is said so soon after it.
bool ChatList::NeedsMarker(int64_t timeMs) {
    if (timeMs - lastTimeForSeperator <= msBetweenMarkers) return false;
    lastTimeForSeperator = timeMs;
    return true;
}

void ChatList::Show(std::vector<ChatLine> lines) {
    constexpr size_t kAtOnce = 12;  // more than a screen
    for (const auto& row : object->Children()) row->Destroy();
    adding.Stop();
    history.clear();
    for (ChatLine& line : lines) history.push_back({std::move(line)});
    lastTimeForSeperator = history.empty() ? 0 : history.back().line.timeMs;
    int64_t latestMs = lastTimeForSeperator;  // of the lines below one marker, which shows it
    for (size_t i = history.size(); i-- > 0;) {
        const int64_t beforeMs = i > 0 ? history[i - 1].line.timeMs : 0;
        if (latestMs - beforeMs <= msBetweenMarkers) continue;
        history[i].markerMs = latestMs;
        latestMs = beforeMs;
    }
    for (size_t i = 0; i < kAtOnce && !history.empty(); ++i) {
        Add(history.back(), true);
        history.pop_back();
    }
    GoToBottomOfChat();
    if (!history.empty()) adding = StartLastingRoutine(AddHistory());  // its tab may be hidden
}

Routine ChatList::AddHistory() {
    while (!history.empty()) {
        co_await NextFrame{};
        Add(history.back(), true);
        history.pop_back();
    }
}

void ChatList::Add(const Entry& entry, bool isHistory) {
    if (entry.markerMs > 0 && !isHistory) {
        timeSeperatorPrefab.Instantiate(object)->SetTime(*globalContext, entry.markerMs);
    }
    const size_t rows = object->Children().size();
    make(entry.line, *object);
    const bool isGone = object->Children().size() == rows;  // the line was removed since the conversation was shown
    if (!isHistory || isGone) return;
    object->Children().back()->SetSiblingIndex(0);
    if (entry.markerMs == 0) return;
    TribeChatTimeSeperator* marker = timeSeperatorPrefab.Instantiate(object);
    marker->SetTime(*globalContext, entry.markerMs);
    marker->object->SetSiblingIndex(0);
}

void ChatList::Append(const ChatLine& line, bool isOwn) {
    constexpr float kNearlyAtEnd = 60;
    auto* scroll = object->GetInParents<ScrollView>();
    const Vec2 before = scroll ? scroll->ContentPosition() : Vec2{};  // below 0: further up
    const float length = object->Size().y;
    Add({line, NeedsMarker(line.timeMs) ? line.timeMs : 0}, false);
    if (isOwn || before.y > -kNearlyAtEnd) return GoToBottomOfChat();
    scroll->SetContentPosition({before.x, before.y - (object->Size().y - length)});
}

void ChatList::Remove(Object& row) {
    const auto& rows = object->Children();
    const size_t place = static_cast<size_t>(row.SiblingIndex());
    const auto isMarker = [&](size_t index) { return rows[index]->Get<TribeChatTimeSeperator>() != nullptr; };
    const bool isLast = place + 1 == rows.size(), isAlone = isLast || isMarker(place + 1);
    if (place > 0 && isMarker(place - 1) && isAlone) {
        rows[place - 1]->Destroy();
        if (isLast) lastTimeForSeperator = 0;  // the next message brings another marker
    }
    row.Destroy();
}

void ChatList::GoToBottomOfChat() {
    if (auto* scroll = object->GetInParents<ScrollView>()) scroll->SetContentPosition({});
}
