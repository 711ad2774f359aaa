// What the developers' console looks like: folders with a way back, entries that are found by a few letters, and the
// log. It lies above everything, and catches no touches while it is closed.
#pragma once

#include "devtools/console/ConsoleLog.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class DebugConsole;
class LongList;
class TextInput;

class ConsoleEntryRow final : public Component {
    UI_COMPONENT(ConsoleEntryRow, Component)
public:
    void Init(const std::string& title, bool isFolder, Action onClicked);

private:
    Ref<CustomButton> button;
    Ref<Object> folderMark;
};

class ConsoleLineRow final : public Component {
    UI_COMPONENT(ConsoleLineRow, Component)
public:
    void Init(const ConsoleLog::Line& line, Action onClicked);

private:
    Ref<CustomButton> button;
};

class ConsoleScreen final : public Component {
    UI_COMPONENT(ConsoleScreen, Component)
public:
    void Open();
    void Close();
    bool IsOpen() const { return sheet->IsActive(); }

protected:
    void OnStart() override;
    void OnFrame(float seconds) override;
    void OnRectChanged() override;

private:
    Ref<Object> sheet, menuPage, logPage, detailArea;
    Ref<CustomButton> logButton, newestLine, levelButton, copyButton, onErrorButton, toast;
    Ref<TextInput> searchInput;
    Ref<Text> folderText, detailText, toastText;
    Ref<LongList> entryList, lineList;

    // ---- The menu
    void ShowMenu();
    void FillEntry(Object& row, int index);
    void Choose(const std::string& path);
    void GoBack();
    void OnSearched();
    void ExpectLetters();
    void RunFirstFound();
    void ShowNewestLine();

    // ---- The log
    void ShowPage(bool isLog);
    void SwitchPage() { ShowPage(!logPage->IsActive()); }
    void NextLevel();
    void NextOnError();
    void ShowOnError();
    void CopyLog() const;
    void ClearLog();
    void RefreshLog();
    void FillLine(Object& row, int index);
    void ShowWhole(const std::string& text);
    void ShowErrors();

    DebugConsole& Console() const;

    std::string folder;              // its path; empty: the root
    std::string latestEntry;         // that has been run; empty: none
    std::vector<std::string> shown;  // paths
    std::vector<ConsoleLog::Line> lines;
    int64_t lastLine = 0;         // that has been looked at
    int64_t lineBeforeEntry = 0;  // what it has logged comes after this one
    ConsoleLog::Level level = ConsoleLog::Debug;
    double fingersSince = -1, toastEnd = 0;  // game time
};
