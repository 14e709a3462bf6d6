#include "data/picture.h"

#include <libdeflate.h>
#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "data/ffmpeg.h"
#include "object/error.h"

namespace {
using JpegHandle = std::unique_ptr<void, int (*)(tjhandle)>;

bool HasGoodSize(int64_t width, int64_t height) {
  return width > 0 && height > 0 && width <= LargestPicture && height <= LargestPicture;
}

Picture MakeEmpty(int width, int height, int channels) {
  return {width, height, channels, Bytes(size_t(width) * size_t(height) * size_t(channels))};
}

std::optional<Picture> DecodePng(ByteView data) {
  png_image image{.version = PNG_IMAGE_VERSION};
  const std::unique_ptr<png_image, void (*)(png_image*)> ended(&image, png_image_free);
  if (!png_image_begin_read_from_memory(&image, data.data(), data.size())) return {};
  if (!HasGoodSize(image.width, image.height)) return {};
  const bool isGrey = image.format == PNG_FORMAT_GRAY;
  image.format = isGrey ? PNG_FORMAT_GRAY : PNG_FORMAT_RGBA;
  Picture picture = MakeEmpty(int(image.width), int(image.height), isGrey ? 1 : 4);
  const int bottomUp = -picture.Width * picture.Channels;
  if (!png_image_finish_read(&image, nullptr, picture.Pixels.data(), bottomUp, nullptr)) return {};
  return picture;
}

std::optional<Picture> DecodeJpeg(ByteView data) {
  const JpegHandle reader(tjInitDecompress(), tjDestroy);
  int width, height, sampling, colours;
  if (tjDecompressHeader3(reader.get(), data.data(), data.size(), &width, &height, &sampling, &colours)) return {};
  if (!HasGoodSize(width, height)) return {};
  const bool isGrey = colours == TJCS_GRAY;
  Picture picture = MakeEmpty(width, height, isGrey ? 1 : 4);
  const int result = tjDecompress2(reader.get(), data.data(), data.size(), picture.Pixels.data(), width, 0, height,
                                   isGrey ? TJPF_GRAY : TJPF_RGBA, TJFLAG_BOTTOMUP);
  // A picture that is cut short is only worth a warning to the library, like many harmless things.
  const std::string_view problem = result ? tjGetErrorStr2(reader.get()) : "";
  if (result && (tjGetErrorCode(reader.get()) == TJERR_FATAL || problem.find("Premature end") != problem.npos))
    return {};
  return picture;
}

Bytes EncodeJpeg(const Picture& picture) {
  constexpr int Quality = 90;
  const JpegHandle writer(tjInitCompress(), tjDestroy);
  const bool isGrey = picture.Channels == 1;
  unsigned char* data = nullptr;
  unsigned long size = 0;
  const int result =
      tjCompress2(writer.get(), picture.Pixels.data(), picture.Width, 0, picture.Height, isGrey ? TJPF_GRAY : TJPF_RGBA,
                  &data, &size, isGrey ? TJSAMP_GRAY : TJSAMP_420, Quality, TJFLAG_BOTTOMUP);
  const std::unique_ptr<unsigned char, void (*)(unsigned char*)> owned(data, tjFree);
  if (result) throw NotSupportedError(std::string("JPEG: ") + tjGetErrorStr2(writer.get()));
  return Bytes(data, data + size);
}

void PutBigEndian(Bytes& out, uint32_t number) {
  for (int shift = 24; shift >= 0; shift -= 8) out.push_back(uint8_t(number >> shift));
}

void PutChunk(Bytes& png, std::string_view name, ByteView data) {
  PutBigEndian(png, uint32_t(data.size()));
  const size_t start = png.size();
  png.insert(png.end(), name.begin(), name.end());
  png.insert(png.end(), data.begin(), data.end());
  PutBigEndian(png, libdeflate_crc32(0, &png[start], png.size() - start));
}

// Ten times as fast as libpng with its usual settings, and hardly larger.
Bytes EncodePng(const Picture& picture) {
  const size_t row = size_t(picture.Width) * size_t(picture.Channels), height = size_t(picture.Height);
  constexpr uint8_t lessTheOneAbove = 2;
  Bytes filtered;
  filtered.reserve((row + 1) * height);
  const Bytes nothing(row);
  const uint8_t* above = nothing.data();
  for (size_t y = height; y-- > 0;) {
    const uint8_t* const here = &picture.Pixels[y * row];
    filtered.push_back(lessTheOneAbove);
    filtered.resize(filtered.size() + row);
    std::transform(here, here + row, above, filtered.end() - ptrdiff_t(row), std::minus<uint8_t>());
    above = here;
  }
  const std::unique_ptr<libdeflate_compressor, void (*)(libdeflate_compressor*)> deflater(
      libdeflate_alloc_compressor(1), &libdeflate_free_compressor);
  if (!deflater) throw std::bad_alloc();
  Bytes packed(libdeflate_zlib_compress_bound(deflater.get(), filtered.size()));
  packed.resize(
      libdeflate_zlib_compress(deflater.get(), filtered.data(), filtered.size(), packed.data(), packed.size()));

  constexpr uint8_t signature[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
  constexpr uint8_t eightBits = 8, grey = 0, colourAndAlpha = 6;
  Bytes header, png(std::begin(signature), std::end(signature));
  PutBigEndian(header, uint32_t(picture.Width));
  PutBigEndian(header, uint32_t(picture.Height));
  header.insert(header.end(), {eightBits, picture.Channels == 1 ? grey : colourAndAlpha, 0, 0, 0});
  PutChunk(png, "IHDR", header);
  PutChunk(png, "IDAT", packed);
  PutChunk(png, "IEND", {});
  return png;
}

template <class T>
struct Freed {
  void operator()(T* object) const {
    if constexpr (std::is_same_v<T, AVCodecContext>)
      avcodec_free_context(&object);
    else if constexpr (std::is_same_v<T, AVFrame>)
      av_frame_free(&object);
    else
      av_packet_free(&object);
  }
};
template <class T>
using Av = std::unique_ptr<T, Freed<T>>;

void Check(int result, const char* what) {
  if (result < 0) throw NotSupportedError(std::string("Encoding a picture failed: ") + what);
}

// From the picture's rows, the lowest first, into the encoder's, the highest first.
void Fill(AVFrame& frame, const Picture& picture) {
  const size_t width = size_t(picture.Width), channels = size_t(picture.Channels);
  for (int y = 0; y < picture.Height; ++y) {
    const uint8_t* from = &picture.Pixels[size_t(picture.Height - 1 - y) * width * channels];
    const auto row = [&](int plane) { return frame.data[plane] + y * frame.linesize[plane]; };
    if (frame.format == AV_PIX_FMT_BGRA) {
      uint8_t* to = row(0);
      for (size_t x = 0; x < width; ++x, from += 4, to += 4)
        to[0] = from[2], to[1] = from[1], to[2] = from[0], to[3] = from[3];
    } else if (frame.format == AV_PIX_FMT_GBRAPF32 || frame.format == AV_PIX_FMT_GRAYF32) {
      constexpr int Planes[] = {2, 0, 1, 3};  // where red, green, blue and alpha go
      for (size_t channel = 0; channel < channels; ++channel) {
        float* to = reinterpret_cast<float*>(row(channels == 1 ? 0 : Planes[channel]));
        for (size_t x = 0; x < width; ++x) to[x] = float(from[x * channels + channel]) / 255;
      }
    } else {
      std::memcpy(row(0), from, width * channels);
    }
  }
}

AVPixelFormat PixelsFor(PictureFormat format, bool isGrey) {
  if (format == PictureFormat::Exr) return isGrey ? AV_PIX_FMT_GRAYF32 : AV_PIX_FMT_GBRAPF32;
  if (isGrey) return AV_PIX_FMT_GRAY8;
  return format == PictureFormat::Tga ? AV_PIX_FMT_BGRA : AV_PIX_FMT_RGBA;
}

Bytes EncodeWithAv(const Picture& picture, PictureFormat format) {
  const AVCodec* codec = avcodec_find_encoder(format == PictureFormat::Tga ? AV_CODEC_ID_TARGA : AV_CODEC_ID_EXR);
  const Av<AVCodecContext> encoder(avcodec_alloc_context3(codec));
  encoder->width = picture.Width;
  encoder->height = picture.Height;
  encoder->pix_fmt = PixelsFor(format, picture.Channels == 1);
  encoder->time_base = {1, 1};
  encoder->thread_count = 1;
  Check(avcodec_open2(encoder.get(), codec, nullptr), "open");

  const Av<AVFrame> frame(av_frame_alloc());
  frame->format = encoder->pix_fmt;
  frame->width = picture.Width;
  frame->height = picture.Height;
  Check(av_frame_get_buffer(frame.get(), 0), "memory");
  Fill(*frame, picture);
  const Av<AVPacket> packet(av_packet_alloc());
  Check(avcodec_send_frame(encoder.get(), frame.get()), "send");
  Check(avcodec_send_frame(encoder.get(), nullptr), "end");
  Check(avcodec_receive_packet(encoder.get(), packet.get()), "receive");
  return Bytes(packet->data, packet->data + packet->size);
}
}  // namespace

std::optional<Picture> DecodePicture(ByteView data) {
  constexpr uint8_t Png[] = {0x89, 'P', 'N', 'G'}, Jpeg[] = {0xFF, 0xD8};
  const auto startsWith = [&](ByteView mark) {
    return data.size() > mark.size() && std::equal(mark.begin(), mark.end(), data.begin());
  };
  if (startsWith(Png)) return DecodePng(data);
  if (startsWith(Jpeg)) return DecodeJpeg(data);
  return {};
}

Bytes EncodePicture(const Picture& picture, PictureFormat format) {
  const bool isSound =
      HasGoodSize(picture.Width, picture.Height) && (picture.Channels == 1 || picture.Channels == 4) &&
      picture.Pixels.size() == size_t(picture.Width) * size_t(picture.Height) * size_t(picture.Channels);
  if (!isSound) throw ArgumentError("picture");
  if (format == PictureFormat::Png) return EncodePng(picture);
  return format == PictureFormat::Jpeg ? EncodeJpeg(picture) : EncodeWithAv(picture, format);
}
