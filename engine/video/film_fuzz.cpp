// Damaged sounds and films: both go through the system's decoders.
#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "audio/audio_fixture.h"
#include "data/ffmpeg.h"
#include "data/fuzz_fixture.h"
#include "data/picture.h"
#include "object/log.h"
#include "video/film_fixture.h"
#include "video/film_reader.h"

namespace {
// Pages with a wrong sum are passed over; with a right one the damage reaches the decoder.
Bytes WithRightPageSums(ByteView data) {
  constexpr size_t SumPlace = 22, HeadSize = 27;
  Bytes file(data.begin(), data.end());
  for (size_t page = 0; (page = AsText(file).find("OggS", page)) != std::string_view::npos; ++page) {
    if (page + HeadSize > file.size()) break;
    const size_t parts = file[page + HeadSize - 1];
    size_t end = page + HeadSize + parts;
    for (size_t i = 0; i < parts && end <= file.size(); ++i) end += file[page + HeadSize + i];
    if (end > file.size()) break;
    std::fill_n(&file[page + SumPlace], 4, 0);
    const uint32_t sum = av_crc(av_crc_get_table(AV_CRC_32_IEEE), 0, &file[page], end - page);
    for (size_t i = 0; i < 4; ++i) file[page + SumPlace + i] = uint8_t(sum >> (24 - 8 * i));
  }
  return file;
}

void ReadSound(SoundReader&& reader) {
  std::vector<float> samples(size_t(1000 * reader.Info().Channels));
  for (const int64_t first : {int64_t(0), int64_t(3000), reader.Info().Samples - 1, int64_t(500)}) {
    reader.Read(first, samples);
    if (!std::all_of(samples.begin(), samples.end(), [](float sample) { return std::isfinite(sample); })) std::abort();
  }
}

void ReadClip(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  ReadSound(SoundReader(MediaFile::Of(WithRightPageSums(data))));
}

void ReadFilm(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const std::shared_ptr<const MediaFile> file = MediaFile::Of(Bytes(data.begin(), data.end()));
  FilmReader reader(file);
  reader.At(0.1);
  for (int i = 0; i < 4; ++i) reader.Next();
  if (!reader.Info().Tracks.empty()) ReadSound(SoundReader(file, 0));
}

const FuzzSubject s_clip({.Name = "Clip",
                          .Read = ReadClip,
                          .Seeds =
                              [] {
                                return FuzzSeeds{AudioFixture::Encode(6000), AudioFixture::Encode(5000, 2, 44100)};
                              },
                          .FreeMemory = size_t(16) << 20});

const FuzzSubject s_film(
    {.Name = "Film",
     .Read = ReadFilm,
     .Seeds =
         [] {
           return FuzzSeeds{FilmFixture::Encode(6, {"eng"}), FilmFixture::Encode(6, {}, {.IsBusy = true})};
         },
     .FreeMemory = size_t(LargestPicture) * LargestPicture * 4 + (1 << 20)});
}  // namespace
