#pragma once

namespace Platform {

// For games that are played by hand, one after another and seldom drawn, where pictures are half of what a
// start costs: a file that has been decoded once is then decoded again only when its pixels are needed.
void DecodeTexturesLate(bool late);

}
