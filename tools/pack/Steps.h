// What the packer does; content/README.md explains what each step reads and writes. The steps run side by
// side.
#pragma once

namespace pack {

class Job;

void packDescriptor(Job&);
void packConfiguration(Job&);
void packLayouts(Job&);
void packParticles(Job&);
void packTexts(Job&);
void packScreens(Job&);
void packExtensions(Job&);
void packLevels(Job&);
void packFonts(Job&);
void packServer(Job&);
void packServerPictures(Job&);
void packArt(Job&);
void packSounds(Job&);
void packRigs(Job&);
void checkReferences(Job&);

constexpr void (*STEPS[])(Job&) = {
    packDescriptor, packConfiguration, packLayouts,    packParticles,   packTexts,
    packScreens,    packLevels,        packFonts,      packArt,         packSounds,
    packRigs,       packServer,        packExtensions, checkReferences, packServerPictures,
};

}  // namespace pack
