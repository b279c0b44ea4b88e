/*
 * Fetches the mixer group for the common widgets and passes the main volume straight through to
 * the SoundsManager's mixer, keeping no copy here.
 */
#include "sound/MixersManager.h"

#include "engine/App.h"
#include "sound/SoundsManager.h"

DESCRIBE(MixersManager)

void MixersManager::Init() {
  manager = Manager::Get<SoundsManager>();
  uiMixerGroup = App::State<Content>().Get<AudioMixer>("Audio/Mixers/Mixer").FindGroup("UI");
}

float MixersManager::mainVolume() const { return manager->mixer->mainVolume; }
void MixersManager::SetMainVolume(float decibels) { manager->mixer->mainVolume = decibels; }
