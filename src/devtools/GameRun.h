// The whole game from window to login, as one object: tests, the robot and the picture taker start, step and restart
// it.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/App.h"

class Game;
class GlobalContext;

class GameRun {
public:
    explicit GameRun(const AppSettings& settings);
    ~GameRun();

    void Restart();  // as if the player had killed the game: nothing is saved on the way
    // Steps frames of a sixtieth of a second, or of a tenth when it is many minutes. While something is downloaded they
    // take their real time.
    void Advance(double seconds);
    void SetOwnClock();  // the device's, which the server's time follows, moves with the frames from now on
    // Moves the device's clock on: the game does not run meanwhile.
    void SkipTime(double seconds) { clockMs += seconds * 1000; }
    // Skips time in steps with a touch and a frame each, so that the game takes nobody for gone.
    void PlayOn(double seconds);
    App& GetApp() { return *app; }
    bool keepsRealTime = false;         // where there is a game server on the other side
    std::function<void()> beforeFrame;  // what goes on outside of the game, such as a test's network
    std::function<void()> afterFrame;   // who looks at each frame
    // Events open their popups by themselves, from the next start on. Where a game is repeated, they don't: each new
    // event would be in somebody's way.
    bool announcesEvents = false;
    // Where a game is repeated, new players begin on land 8, without the story and lessons. Switch it off before the
    // login to have them.
    void SetStartsReady(bool on);
    bool othersAct = false;  // other players attack and write by themselves, and not only when they are called
    bool tapsTwice = false;  // as impatient players do, whatever has come up under the finger meanwhile
    std::function<void(const std::string& field)> beforeTap;
    GlobalContext& Context();

    // An element that is shown: "playButton", "LoginDialog/btnMockLogin"; each part is a name, a class or a page, as
    // "Merge". Of several the topmost, or with "slotReels#2" that one in drawing order.
    Object* Find(const std::string& field);
    std::string Missing(const std::string& field);  // why Find has found nothing, and which name is near
    static bool HasFaded(const Object& object);  // a hint, say: still there, but not for the player. Find leaves it out
    std::string TextOf(Object& object) const;    // of it or the first text below it
    bool WaitFor(const std::string& field, double seconds = 10);
    bool WaitUntilGone(const std::string& field, double seconds = 10);
    void WaitForDownloads();                    // five seconds at most
    void SavePicture(const std::string& file);  // with what is still on its way; nothing where none are drawn

    // What a player does to the middle of a field, or to another place in it: "panel@0.1,0.9" is near its upper left
    // corner. Lists scroll to what lies outside of them. The answers tell why that is not possible, or are empty.
    std::string Tap(const std::string& field) { return Hold(field, 0.05); }
    std::string Hold(const std::string& field, double seconds);
    std::string Press(const std::string& field);  // and stays down until the release
    std::string Release();
    std::string Drag(const std::string& field, const std::string& target);
    std::string Scroll(const std::string& field, float pixels);  // further down, or to the right
    std::string Type(const std::string& text);                   // into the field that has the focus
    std::string PressKey(const std::string& name);

private:
    void Start();
    void StepFrame(double seconds = 1.0 / 60);
    std::string Locate(const std::string& fieldAndPlace, Object*& object, Vec2& place);
    std::string Reach(const std::string& field, Vec2& place);  // the same, but nothing else may be in the way
    void ScrollIntoView(Object& object, Vec2 place);
    void LookAt(Vec2 place);  // before a tap there

    AppSettings settings;
    double clockMs = 0;  // 0: it is the real one
    std::unique_ptr<App> app;
    Ref<Game> game;
    std::vector<Object*> shown;   // for Find, which is asked each frame
    std::optional<Vec2> pressed;  // where the finger is that Press left down
    std::optional<Vec2> looked;   // where the last tap was
    double lookedSeconds = 0;
};
