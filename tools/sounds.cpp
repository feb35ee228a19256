// Creates the sounds that a .sounds file describes. module/kelpora/res/sound/fish.sounds explains
// the format.
//   sounds fish.sounds FOLDER
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <numbers>
#include <random>
#include <sstream>
#include <tuple>
#include <vector>

namespace {

constexpr int kSampleRate = 22050;

// Computes the wave of an instrument. 'phase' is in periods. 'remainingFraction' is the part of the
// note that is still to come, from 1 to 0.
using Wave = double (*)(double phase, double remainingFraction);

double sineWave(double phase) { return std::sin(phase * 2 * std::numbers::pi); }

const std::map<std::string, Wave> kWaves{
    {"sine",
     [](double phase, double remainingFraction) {
       return sineWave(phase) * remainingFraction * remainingFraction;
     }},
    {"reed",
     [](double phase, double remainingFraction) {
       return (sineWave(phase) + sineWave(3 * phase) / 3 + sineWave(5 * phase) / 5) *
              remainingFraction;
     }},
    {"bell",
     [](double phase, double remainingFraction) {
       const double decay = std::pow(remainingFraction, 3);
       return (sineWave(phase) + 0.5 * sineWave(2.76 * phase) * remainingFraction +
               0.25 * sineWave(5.4 * phase) * decay) *
              decay;
     }},
    {"wood",
     [](double phase, double remainingFraction) {
       return (sineWave(phase) + 0.4 * sineWave(4 * phase) * std::pow(remainingFraction, 8)) *
              std::pow(remainingFraction, 5);
     }},
    {"pad",
     [](double phase, double remainingFraction) {
       const double volume = std::min({1.0, (1 - remainingFraction) * 4, remainingFraction * 3});
       return (sineWave(phase) + sineWave(phase * 1.004) + 0.3 * sineWave(phase * 1.997)) * 0.5 *
              volume;
     }},
    {"noise", nullptr},
};

struct Note {
  std::string instrument;
  double startSeconds = 0, seconds = 0, frequency = 0, endFrequency = 0, volume = 0;
};

// Reads a frequency in hertz (440), or the name of a note and its octave (A4).
double readFrequency(const std::string& word) {
  if (std::isdigit(word[0])) return std::stod(word);
  static const std::string kNotesBySemitone = "C D EF G A B";
  const size_t sharpOffset = word.size() > 2 && word[1] == '#';
  const int semitone =
      int(kNotesBySemitone.find(word[0]) + sharpOffset) + 12 * (word.back() - '4') - 9;
  return 440 * std::exp2(semitone / 12.0);
}

// Returns a note at full volume. Music repeats the same few notes, so each is computed only once.
const std::vector<double>& samplesOf(const Note& note) {
  static std::map<std::tuple<std::string, double, double, double>, std::vector<double>>
      cachedSamples;
  std::vector<double>& samples =
      cachedSamples[{note.instrument, note.seconds, note.frequency, note.endFrequency}];
  if (!samples.empty()) return samples;
  static std::mt19937 randomGenerator(1);
  const auto wave = kWaves.at(note.instrument);
  samples.resize(size_t(note.seconds * kSampleRate));
  double phase = 0, filteredNoise = 0, twiceFilteredNoise = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    const double progress = double(i) / double(samples.size());
    const double frequency =
        note.frequency * std::pow(note.endFrequency / note.frequency, progress);
    phase += frequency / kSampleRate;
    if (wave) {
      samples[i] = wave(phase, 1 - progress);
    } else {  // noise, without the frequencies above the pitch
      const double filterWeight = 1 - std::exp(-2 * std::numbers::pi * frequency / kSampleRate);
      filteredNoise +=
          (std::uniform_real_distribution(-1.0, 1.0)(randomGenerator) - filteredNoise) *
          filterWeight;
      twiceFilteredNoise += (filteredNoise - twiceFilteredNoise) * filterWeight;
      samples[i] = twiceFilteredNoise * (1 - progress) * (1 - progress) * 2;
    }
    samples[i] *= std::min(1.0, double(i) / (0.003 * kSampleRate));  // no click at the start
  }
  return samples;
}

// If a note continues after the end of the music, the rest is added at its beginning. So the music
// can repeat without a gap.
void addNote(const Note& note, std::vector<double>& sound) {
  auto index = size_t(note.startSeconds * kSampleRate);
  for (const double sample : samplesOf(note)) sound[index++ % sound.size()] += sample * note.volume;
}

void writeWav(const std::filesystem::path& path, const std::vector<double>& sound) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  auto writeNumber = [&](uint32_t value, int byteCount) {
    for (; byteCount > 0; --byteCount, value >>= 8) file.put(char(value));
  };
  const auto dataSize = uint32_t(sound.size() * 2);
  file << "RIFF", writeNumber(dataSize + 36, 4), file << "WAVEfmt ", writeNumber(16, 4);
  writeNumber(1, 2), writeNumber(1, 2), writeNumber(kSampleRate, 4),
      writeNumber(kSampleRate * 2, 4), writeNumber(2, 2), writeNumber(16, 2);
  file << "data", writeNumber(dataSize, 4);
  for (double sample : sound) writeNumber(uint32_t(int(std::tanh(sample) * 32000)), 2);
  file.close();
  if (!file) throw std::runtime_error("cannot write " + path.string());
}

std::vector<std::string> remainingWords(std::istream& line) {
  return {std::istream_iterator<std::string>(line), {}};
}

struct Piece {
  std::vector<std::string> names;               // "3-BGM:-2" is the same, two semitones lower
  double stepSeconds = 0;                       // 0: no music
  size_t previousStepCount = 0, stepCount = 0;  // in the parts before, and in this one
  std::vector<Note> notes;
};

void writeSounds(const Piece& piece, const std::filesystem::path& folder) {
  double seconds = piece.stepSeconds * double(piece.previousStepCount + piece.stepCount);
  if (!piece.stepSeconds)
    for (auto& note : piece.notes) seconds = std::max(seconds, note.startSeconds + note.seconds);
  for (auto& name : piece.names) {
    const auto colon = name.find(':');
    const double pitchFactor =
        colon == name.npos ? 1 : std::exp2(std::stod(name.substr(colon + 1)) / 12);
    std::vector<double> sound(size_t(seconds * kSampleRate) + 1);
    for (Note note : piece.notes) {
      if (note.instrument != "noise")
        note.frequency *= pitchFactor, note.endFrequency *= pitchFactor;
      addNote(note, sound);
    }
    writeWav(folder / (name.substr(0, colon) + ".wav"), sound);
  }
}

// Reads a note of a sound: its start, seconds, pitch and volume, such as "wood 0.1 0.3 C5>G5 0.4".
void readNote(std::istringstream& line, const std::string& instrument, Piece& piece) {
  Note note{instrument};
  std::string pitchText;
  line >> note.startSeconds >> note.seconds >> pitchText >> note.volume;
  const auto arrowIndex = pitchText.find('>');
  note.frequency = readFrequency(pitchText.substr(0, arrowIndex));
  note.endFrequency = arrowIndex == pitchText.npos
                          ? note.frequency
                          : readFrequency(pitchText.substr(arrowIndex + 1));
  piece.notes.push_back(note);
}

// Reads a track of music, such as "wood 0.1 2 C4 . E4+G4 .": the volume, the steps that each note
// lasts, and the notes. They are repeated until this part of the music ends.
void readTrack(std::istringstream& line, const std::string& instrument, Piece& piece) {
  double volume, stepsPerNote;
  line >> volume >> stepsPerNote;
  const auto chords = remainingWords(line);
  for (size_t i = 0; i < piece.stepCount && !chords.empty(); ++i) {
    std::istringstream chord(chords[i % chords.size()]);
    for (std::string noteName; std::getline(chord, noteName, '+');)
      if (noteName != ".") {
        const double frequency = readFrequency(noteName),
                     startSeconds = double(piece.previousStepCount + i) * piece.stepSeconds;
        piece.notes.push_back({instrument, startSeconds, stepsPerNote * piece.stepSeconds,
                               frequency, frequency, volume});
      }
  }
}

}  // namespace

int main(int argumentCount, char** arguments) try {
  if (argumentCount != 3) return 2;
  std::ifstream file(arguments[1]);
  Piece piece;
  for (std::string line; std::getline(file, line);) {
    std::istringstream words(line);
    std::string keyword;
    if (!(words >> keyword) || keyword[0] == '#') continue;
    if (keyword == "sound" || keyword == "music") {
      writeSounds(piece, arguments[2]);
      piece = {};
      if (keyword == "music") words >> piece.stepSeconds >> piece.stepCount;
      piece.names = remainingWords(words);
    } else if (keyword == "then") {
      piece.previousStepCount += piece.stepCount;
      words >> piece.stepCount;
    } else if (!kWaves.contains(keyword)) {
      throw std::runtime_error("unknown instrument: " + keyword);
    } else {
      (piece.stepSeconds ? readTrack : readNote)(words, keyword, piece);
    }
  }
  writeSounds(piece, arguments[2]);
} catch (const std::exception& error) {
  std::cerr << arguments[1] << ": " << error.what() << "\n";
  return 1;
}
