#include "devtools/console/ConsoleScreen.h"

#include <cstring>
#include <ctime>

#include "devtools/console/DebugConsole.h"
#include "engine/device/ForDevelopers.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TextInput.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(ConsoleEntryRow, button, folderMark)
UI_TEMPLATE(ConsoleLineRow, button)
UI_TEMPLATE(ConsoleScreen, sheet, menuPage, logPage, detailArea, logButton, newestLine, levelButton, copyButton,
            onErrorButton, toast, searchInput, folderText, detailText, toastText, entryList, lineList)
UI_CALLS(ConsoleScreen, GoBack, Close, ClearLog)

// ---- Rows

void ConsoleEntryRow::Init(const std::string& title, bool isFolder, Action onClicked) {
    button->ButtonLabel()->SetTags(false);
    button->SetLabelText(title);
    button->SetAction(std::move(onClicked));
    folderMark->SetActive(isFolder);
}

void ConsoleLineRow::Init(const ConsoleLog::Line& line, Action onClicked) {
    constexpr Color kColors[] = {
        {0.6f, 0.68f, 0.8f}, {0.85f, 0.9f, 1}, {1, 0.82f, 0.3f}, {1, 0.5f, 0.45f}, {1, 0.3f, 0.3f}};
    const std::time_t time = line.timeMs / 1000;
    std::tm local{};
    localtime_r(&time, &local);
    char clock[16];
    std::strftime(clock, sizeof clock, "%H:%M:%S  ", &local);
    Text& label = *button->ButtonLabel();
    label.SetTags(false);
    label.SetColor(kColors[line.level]);
    label.SetText(clock + (line.channel.empty() ? "" : "[" + line.channel + "] ") +
                  line.text.substr(0, line.text.find('\n')));
    button->SetAction(std::move(onClicked));
}

// ---- Open and closed

DebugConsole& ConsoleScreen::Console() const {
    return *object->Get<DebugConsole>();
}

void ConsoleScreen::OnStart() {
    logButton->SetAction<&ConsoleScreen::SwitchPage>(this);
    levelButton->SetAction<&ConsoleScreen::NextLevel>(this);
    copyButton->SetAction<&ConsoleScreen::CopyLog>(this);
    onErrorButton->SetAction<&ConsoleScreen::NextOnError>(this);
    toast->SetAction({this, [this] { toastEnd = 0; }});
    searchInput->onChanged.Add<&ConsoleScreen::OnSearched>(this);
    searchInput->onEntered.Add<&ConsoleScreen::RunFirstFound>(this);
    newestLine->SetAction<&ConsoleScreen::SwitchPage>(this);
    newestLine->ButtonLabel()->SetTags(false);
    for (const Ref<Text>& text : {folderText, detailText, toastText}) text->SetTags(false);
    OnRectChanged();
}

void ConsoleScreen::Open() {
    sheet->SetActive(true);
    ShowPage(logPage->IsActive());
}
void ConsoleScreen::Close() {
    searchInput->EndEdit();
    sheet->SetActive(false);
}

void ConsoleScreen::OnFrame(float) {
    constexpr int kFingers = 3;
    constexpr double kHoldSeconds = 0.6;
    const double now = Time::Seconds();
    if (Fingers::Down() < kFingers) {
        fingersSince = -1;
    } else if (fingersSince < 0) {
        fingersSince = now;
    }
    const bool areHeld = fingersSince >= 0 && now - fingersSince >= kHoldSeconds;
    if (areHeld || Keyboard::WentDown(Key::Tab)) {
        if (areHeld) PointerInput::LetGo();  // or they would press what lies below them
        if (IsOpen()) {
            Close();
        } else {
            Open();
        }
        if (IsOpen() && !areHeld) ExpectLetters();
    }
    ShowErrors();
    if (IsOpen() && ConsoleLog::Instance().LastNumber() != lastLine) {
        if (logPage->IsActive()) {
            RefreshLog();
        } else {
            ShowNewestLine();
        }
    }
}

// The game stays in sight: above it, or in a wide window beside it.
void ConsoleScreen::OnRectChanged() {
    constexpr float kHeight = 0.62f, kWidth = 1000;
    const Vec2 size = object->Size();
    const bool isWide = size.x > size.y;
    if (isWide) {
        sheet->SetAnchors({1 - kWidth / size.x, 0}, {1, 1});
    } else {
        sheet->SetAnchors({0, 0}, {1, kHeight});
    }
}

// ---- The menu

void ConsoleScreen::ShowMenu() {
    const std::string& wanted = searchInput->GetText();
    const ConsoleMenu& menu = Console().Menu();
    shown.clear();
    if (!wanted.empty()) {
        shown = menu.Search(wanted);
    } else {
        if (const auto* node = menu.Find(folder); !node || !node->IsFolder()) folder.clear();  // entries come and go
        for (const auto& child : menu.Find(folder)->children) {
            shown.push_back(folder.empty() ? child->name : folder + "/" + child->name);
        }
    }
    folderText->SetText(!wanted.empty()  ? std::to_string(shown.size()) + " found"
                        : folder.empty() ? "Console"
                                         : folder);
    entryList->Show(static_cast<int>(shown.size()), Callback<Object&, int>::To<&ConsoleScreen::FillEntry>(this));
}

void ConsoleScreen::FillEntry(Object& row, int index) {
    const std::string path = shown[static_cast<size_t>(index)];
    const ConsoleMenu::Node* node = Console().Menu().Find(path);
    const std::string title = searchInput->GetText().empty() && node ? node->name : path;
    row.Get<ConsoleEntryRow>()->Init(title, node && node->IsFolder(), {this, [this, path] { Choose(path); }});
}

void ConsoleScreen::Choose(const std::string& path) {
    const ConsoleMenu::Node* node = Console().Menu().Find(path);
    if (node && node->IsFolder()) {
        folder = path;
        ShowMenu();
        entryList->ScrollToRow(0);
    } else {
        latestEntry = path;
        lineBeforeEntry = ConsoleLog::Instance().LastNumber();
        newestLine->object->SetActive(false);
        const std::string refusal = Console().Run(path);
        folderText->SetText((refusal.empty() ? "done: " : refusal + ": ") + path);
    }
}

// A few letters and Enter run an entry; Enter alone runs the one before again.
void ConsoleScreen::ExpectLetters() {
    searchInput->SetText("");
    searchInput->Focus();
    if (menuPage->IsActive() && !latestEntry.empty()) folderText->SetText("Enter: again " + latestEntry);
}
void ConsoleScreen::RunFirstFound() {
    const bool isAgain = searchInput->GetText().empty();
    const std::string path = isAgain ? latestEntry : shown.empty() ? "" : shown.front();
    if (!menuPage->IsActive() || path.empty()) return;
    Choose(path);
    searchInput->Focus();  // so that Enter runs it once more
}

// Shows the newest line that the entry, or the server's answer to it, has logged. Events told to analytics are left
// out: they are about everything else.
void ConsoleScreen::ShowNewestLine() {
    lastLine = ConsoleLog::Instance().LastNumber();
    const std::vector<ConsoleLog::Line> all = ConsoleLog::Instance().Lines();
    const auto isTold = [this](const ConsoleLog::Line& line) {
        return line.number > lineBeforeEntry && (line.channel.empty() || line.level >= ConsoleLog::Warn);
    };
    const auto newest = std::find_if(all.rbegin(), all.rend(), isTold);
    newestLine->object->SetActive(newest != all.rend());
    if (newest != all.rend()) newestLine->SetLabelText(newest->text.substr(0, newest->text.find('\n')));
}

void ConsoleScreen::GoBack() {
    if (logPage->IsActive()) return ShowPage(false);
    if (!searchInput->GetText().empty()) return searchInput->SetText("");
    if (folder.empty()) return Close();
    const size_t slash = folder.rfind('/');
    folder = slash == folder.npos ? "" : folder.substr(0, slash);
    ShowMenu();
}
void ConsoleScreen::OnSearched() {
    if (logPage->IsActive()) {
        RefreshLog();
    } else {
        ShowMenu();
    }
}

// ---- The log

void ConsoleScreen::ShowPage(bool isLog) {
    if (isLog != logPage->IsActive()) searchInput->SetTextSilently("");
    menuPage->SetActive(!isLog);
    logPage->SetActive(isLog);
    logButton->SetLabelText(isLog ? "Menu" : "Log");
    detailArea->SetActive(false);
    ShowOnError();
    if (isLog) {
        RefreshLog();
    } else {
        ShowMenu();
    }
}

void ConsoleScreen::NextLevel() {
    level = level == ConsoleLog::Debug  ? ConsoleLog::Warn
            : level == ConsoleLog::Warn ? ConsoleLog::Error
                                        : ConsoleLog::Debug;
    levelButton->SetLabelText(level == ConsoleLog::Debug ? "All" : level == ConsoleLog::Warn ? "Warnings" : "Errors");
    RefreshLog();
}

// What an error shows: nothing, a line at the top of the screen each time, or the log, once.
void ConsoleScreen::NextOnError() {
    const bool showedToast = DeviceConsoleLogger::ShowToastOnError, opened = DeviceConsoleLogger::ShowConsoleOnError;
    DeviceConsoleLogger::ShowToastOnError = !showedToast && !opened;
    DeviceConsoleLogger::ShowConsoleOnError = showedToast;
    ShowOnError();
}
void ConsoleScreen::ShowOnError() {
    onErrorButton->SetLabelText(DeviceConsoleLogger::ShowConsoleOnError ? "On error: open"
                                : DeviceConsoleLogger::ShowToastOnError ? "On error: toast"
                                                                        : "On error: quiet");
}

void ConsoleScreen::RefreshLog() {
    const std::string& wanted = searchInput->GetText();
    lastLine = ConsoleLog::Instance().LastNumber();
    lines = ConsoleLog::Instance().Lines();
    std::erase_if(lines, [&](const ConsoleLog::Line& line) {
        return line.level < level || !strcasestr(("[" + line.channel + "] " + line.text).c_str(), wanted.c_str());
    });
    lineList->Show(static_cast<int>(lines.size()), Callback<Object&, int>::To<&ConsoleScreen::FillLine>(this));
    if (!detailArea->IsActive()) lineList->ScrollToRow(static_cast<int>(lines.size()) - 1);
}
void ConsoleScreen::FillLine(Object& row, int index) {
    const ConsoleLog::Line& line = lines[static_cast<size_t>(index)];
    row.Get<ConsoleLineRow>()->Init(line, {this, [this, text = line.text] { ShowWhole(text); }});
}
void ConsoleScreen::ShowWhole(const std::string& text) {
    const bool isShown = detailArea->IsActive() && detailText->GetText() == text;
    detailArea->SetActive(!isShown);
    detailText->SetText(text);
}

void ConsoleScreen::CopyLog() const {
    std::string text;
    for (const ConsoleLog::Line& line : lines) text += line.text + "\n";
    System::SetClipboard(detailArea->IsActive() ? detailText->GetText() : text);
}
void ConsoleScreen::ClearLog() {
    ConsoleLog::Instance().Clear();
    RefreshLog();
}

void ConsoleScreen::ShowErrors() {
    constexpr double kToastSeconds = 9;
    const double now = Time::Seconds();
    if (const auto error = ConsoleLog::Instance().TakeError()) {
        if (DeviceConsoleLogger::ShowConsoleOnError.exchange(false)) {
            Open();
            ShowPage(true);
        } else if (DeviceConsoleLogger::ShowToastOnError && now >= toastEnd) {
            toastText->SetText(error->text);
            toastEnd = now + kToastSeconds;
        }
    }
    if (toast->object->IsActive() != (now < toastEnd)) toast->object->SetActive(now < toastEnd);
}
