// Plays as somebody who has never seen the game: reads what is said, does what the hand of a lesson shows, closes what
// comes in between. Who is left alone hands over what is wanted, merges what is alike, taps generators, and builds.
#pragma once

#include <functional>
#include <string>

#include "schema/config_types.h"

class GameRun;
class MainDialog;
class Object;

class Pupil {
public:
    explicit Pupil(GameRun& run) : run(run) {}

    bool LogIn();          // as a guest if need be, and reads the story if it is told
    std::string DoNext();  // what that was; empty: there is nothing to do

    // Plays from nothing to the second land. After each thing that it does for the first time it is interrupted:
    // somebody kills the game, or pulls the plug. Empty: it has arrived. Otherwise what went wrong, or what `interrupt`
    // answers.
    std::string PlayFirstSession(const std::function<std::string()>& interrupt);
    std::string KillGame();  // and starts it again; empty: it is back where it was

private:
    std::string CloseWhatCame();
    bool IsLedOn() const;
    std::string FollowLesson();
    std::string Build();
    std::string PlayBoard();
    Object* HelpfulGenerator() const;
    std::string Go(MainDialogPageType page);
    MainDialog& Main() const;
    void Tap(const Object& element);
    void Drag(const Object& from, const Object& to);

    GameRun& run;
    bool hasReadStory = false;
    size_t attempts = 0;  // to close what has come
};
