// A wheel of fortune for any number of options. It turns until somebody knows the result, then slows down and stops
// with it under the pointer:
//
//     prizeWheel->SetLabels({"1", "2", "3"});
//     prizeWheel->Spin();
//     prizeWheel->StopSpinning(2);
//     while (prizeWheel->IsTurning()) co_await NextFrame{};
#pragma once

#include "engine/core/Fresh.h"
#include "engine/motion/SpriteList.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/widgets/lists/ScrollItemManager.h"

// One place of it. Its pictures are full discs, of which it shows its share.
class PrizeWheelLabel final : public Component {
    UI_COMPONENT(PrizeWheelLabel, Component)
public:
    void SetPlace(int index, int total);
    void ShowText(const std::string& option);
    void ShowIcon(const Sprite& picture);
    void SetWinning(bool on) { winnerLight->SetActive(on); }

private:
    Ref<Image> ground;
    std::vector<Ref<Image>> lights;  // lit where the wheel has stopped
    Ref<Object> edge, winnerLight;
    Ref<Text> label;
    Ref<Image> image;
    SpriteList grounds;  // in turns
};

class PrizeWheel final : public Component {
    UI_COMPONENT(PrizeWheel, Component)
public:
    void SetLabels(const std::vector<std::string>& labels);
    void SetIcons(const std::vector<Sprite>& icons);

    void Spin();
    void StopSpinning(int resultIndex);
    bool IsTurning() const { return running.turning.Running(); }

protected:
    void OnDisabled() override { running.sound.Stop(); }

private:
    Routine Turn();
    Routine RunOut();
    int Arrange(int numOptions);  // the number of places
    void TurnTo(float angle);
    void AnimatePointer(float seconds);
    void Finish();

    Ref<Object> spinnerRectTr;
    Ref<Object> speedLines;  // over the places while they fly by
    Optional<Object> pointerTransform;
    std::vector<Ref<PrizeWheelLabel>> wheelLabelList;
    float maxDegreesPerSecond = 45, timeToReachMaxSpeed = 0, minSpinTime = 0, stopTime = 0;  // seconds
    int preferredNumberOfOptions = 0;  // fewer are repeated when that comes out even
    float pointerRotationDegreesPerSecond = 90, pointerRotationAmount = -5;
    Sound spinWheelAudio, wheelStopAudio;

    struct Running {
        RoutineHandle turning;
        VoiceHandle sound;
        int numOptions = 0, numPlaces = 0, stopPlace = 0;
        float angle = 0, speed = 0, pointerPhase = 0;  // degrees, and degrees a second
        bool isWaitingForResult = false;
    };
    Fresh<Running> running;
};
