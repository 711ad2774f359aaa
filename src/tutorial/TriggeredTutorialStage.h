// A lesson that the player gets once, when the occasion comes. It is made of steps (tutorial/TutorialSteps.h), stands
// in a .cpp of its feature and registers itself with its place among the others:
//
//     class PetTutorialStage final : public TriggeredTutorialStage { ... };
//     TRIGGERED_TUTORIAL(6, PetTutorialStage)
//
// src/game/lands/BuildReminder.cpp is one to copy.
#pragma once

#include <memory>
#include <string>

#include "tutorial/TriggeredTutorialLauncher.h"
#include "tutorial/TutorialSteps.h"

class TriggeredTutorialStage : public TutorialSteps {
public:
    explicit TriggeredTutorialStage(GlobalContext& context) : TutorialSteps(context) {}
    virtual ~TriggeredTutorialStage() = default;

    virtual std::string tutorialFlag() const = 0;  // the record has it from the lesson's end on
    virtual int32_t ShouldLaunchSources() const { return TutorialTriggerSources::All; }
    virtual bool ShouldLaunch() const = 0;                                        // asked again when its turn comes
    virtual MainDialogPageType Page() const { return MainDialogPageType::None; }  // where it waits; None: anywhere
    virtual bool IsCompleted() const;                                             // it never comes again
    virtual Routine RunTutorial() = 0;
    virtual void CompleteTutorialStage();  // however RunTutorial ends: the player has had the lesson

    using Make = std::unique_ptr<TriggeredTutorialStage> (*)(GlobalContext& context);
    static constexpr int kOnlyWhenAskedFor = 0;  // a place: no player meets it, developers start it by their console
    static bool Register(int place, Make make);  // at the start of the program
    static std::vector<std::string> AllFlags(GlobalContext& context);  // those of a player who has had all lessons
};

// Tells of something new that opens on a certain land.
class UnlockedFeatureTriggeredTutorialStage : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::LandCompleted;
    }
    bool ShouldLaunch() const override;
    bool IsCompleted() const override;
    Routine RunTutorial() override;

protected:
    virtual std::string messageKey1() const = 0;  // the announcement
    virtual int32_t featureUnlockLevel() const = 0;
    virtual std::string dialogPath() const = 0;           // a FeatureUnlockedDialog
    virtual bool ComesLaterToo() const { return false; }  // to who was on that land without hearing of it
    int32_t LandNumber() const;
};

#define TRIGGERED_TUTORIAL(Place, Stage)                                                    \
    [[maybe_unused]] static const bool registers##Stage = TriggeredTutorialStage::Register( \
        Place, [](GlobalContext& context) -> std::unique_ptr<TriggeredTutorialStage> {      \
            return std::make_unique<Stage>(context);                                        \
        });
