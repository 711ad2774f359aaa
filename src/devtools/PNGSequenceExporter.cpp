#include "devtools/PNGSequenceExporter.h"

#include "engine/device/DeviceFiles.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Keyboard.h"

UI_TEMPLATE(PNGSequenceExporter, particleSystem, fileName, isParticleToRecord)

Callback<const Object&, const std::string&> PNGSequenceExporter::camera;

std::string PNGSequenceExporter::Folder() const {
    return DeviceFiles::Folder() + "/ParticleEffectRecorder/" + fileName;
}

void PNGSequenceExporter::StartRecording() {
    running.recording.Stop();
    running.recording = StartRoutine(Record());
}

void PNGSequenceExporter::OnFrame(float) {
    if (Keyboard::WentDown(Key::Space) && !IsRecording()) StartRecording();
    if (Keyboard::WentDown(Key::Escape)) running.recording.Stop();
}

Routine PNGSequenceExporter::Record() {
    Particles* particles = particleSystem.get();
    if (!camera || (isParticleToRecord && !particles)) co_return;
    DeviceFiles::Delete(Folder());
    DeviceFiles::CreateFolder(Folder());
    if (isParticleToRecord) particles->Play();
    for (int frame = 0;; ++frame) {
        co_await EndOfFrame{};
        camera(*object, Folder() + "/" + fileName + "_" + std::to_string(frame) + ".png");
        particles = particleSystem.get();
        if (isParticleToRecord && (!particles || (!particles->IsPlaying() && particles->Live().empty()))) co_return;
    }
}
