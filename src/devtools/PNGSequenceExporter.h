// Takes a picture of every frame while an effect plays, transparent where there is none of it, so that artists can make
// a flip-book of it. It is written into a template for as long as it is needed; Space begins and Escape ends the
// recording.
//
//     PNGSequenceExporter fileName=Sparks      # Sparks_0.png, Sparks_1.png ... in the data folder
//       particleSystem: confetti
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class PNGSequenceExporter final : public Component {
    UI_COMPONENT(PNGSequenceExporter, Component)
public:
    void StartRecording();
    bool IsRecording() const { return running.recording.Running(); }
    std::string Folder() const;

    static Callback<const Object&, const std::string&> camera;  // writes the element alone into that file: GameRun's
    std::string fileName = "Effect";
    bool isParticleToRecord = true;  // ends with the particles; otherwise with Escape

protected:
    void OnFrame(float seconds) override;

private:
    Routine Record();

    Optional<Particles> particleSystem;

    struct Running {
        RoutineHandle recording;
    };
    Fresh<Running> running;
};
