#pragma once

namespace Platform {

// For games that are played by hand and seldom drawn, where pictures are half of what a start costs: a
// file is decoded only when its pixels are needed.
void DecodeTexturesLate(bool late);

}
