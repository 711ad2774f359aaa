// Takes a picture of every frame while an effect plays, so that artists can make a flip-book of it. For a scene made by
// hand; Space begins and Escape ends it.
//
//     exporter->camera = {exporter, [&app](const std::string& file) { app.SavePicture(file); }};
//     exporter->StartRecording();      // fileName_0.png, fileName_1.png ... in the data folder
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class Particles;

class PNGSequenceExporter final : public Component {
    UI_COMPONENT(PNGSequenceExporter, Component)
public:
    void StartRecording();
    bool IsRecording() const { return running.recording.Running(); }
    std::string Folder() const;

    Callback<const std::string&> camera;  // writes what it sees into that file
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
