// Plays as somebody who has never seen the game: reads what is said, does what the hand of a lesson shows, closes what
// comes in between. Who is left alone hands over what is wanted, merges what is alike, taps generators, and builds.
#pragma once

#include <string>

#include "schema/config_types.h"

class GameRun;
class MainDialog;
class Object;

class Pupil {
public:
    explicit Pupil(GameRun& run) : run(run) {}

    bool LogIn();          // offline
    bool EnterGame();      // after the login, and reads the story if it is told
    std::string DoNext();  // what that was; empty: there is nothing to do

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
    int attempts = 0;  // to close what has no button for it
};
