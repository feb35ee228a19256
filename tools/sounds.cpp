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

// The wave of an instrument. 'phase' is in periods. 'remaining' is the remaining part of the note,
// from 1 to 0.
using Wave = double (*)(double phase, double remaining);

double tone(double phase) { return std::sin(phase * 2 * std::numbers::pi); }

const std::map<std::string, Wave> kWaves{
    {"sine", [](double phase, double remaining) { return tone(phase) * remaining * remaining; }},
    {"reed",
     [](double phase, double remaining) {
       return (tone(phase) + tone(3 * phase) / 3 + tone(5 * phase) / 5) * remaining;
     }},
    {"bell",
     [](double phase, double remaining) {
       const double decay = std::pow(remaining, 3);
       return (tone(phase) + 0.5 * tone(2.76 * phase) * remaining +
               0.25 * tone(5.4 * phase) * decay) *
              decay;
     }},
    {"wood",
     [](double phase, double remaining) {
       return (tone(phase) + 0.4 * tone(4 * phase) * std::pow(remaining, 8)) *
              std::pow(remaining, 5);
     }},
    {"pad",
     [](double phase, double remaining) {
       const double volume = std::min({1.0, (1 - remaining) * 4, remaining * 3});
       return (tone(phase) + tone(phase * 1.004) + 0.3 * tone(phase * 1.997)) * 0.5 * volume;
     }},
    {"noise", nullptr},
};

struct Note {
  std::string wave;
  double start = 0, seconds = 0, pitch = 0, endPitch = 0, volume = 0;
};

// Reads a frequency in hertz (440), or the name of a note and its octave (A4).
double readPitch(const std::string& word) {
  if (std::isdigit(word[0])) return std::stod(word);
  static const std::string kNames = "C D EF G A B";
  const size_t sharp = word.size() > 2 && word[1] == '#';
  const int semitone = int(kNames.find(word[0]) + sharp) + 12 * (word.back() - '4') - 9;
  return 440 * std::exp2(semitone / 12.0);
}

// Returns a note at full volume. Music repeats the same few notes, so each is computed only once.
const std::vector<double>& soundOf(const Note& note) {
  static std::map<std::tuple<std::string, double, double, double>, std::vector<double>> cached;
  std::vector<double>& sound = cached[{note.wave, note.seconds, note.pitch, note.endPitch}];
  if (!sound.empty()) return sound;
  static std::mt19937 random(1);
  const auto wave = kWaves.at(note.wave);
  sound.resize(size_t(note.seconds * kSampleRate));
  double phase = 0, filtered = 0, filteredTwice = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double progress = double(i) / double(sound.size());
    const double pitch = note.pitch * std::pow(note.endPitch / note.pitch, progress);
    phase += pitch / kSampleRate;
    if (wave) {
      sound[i] = wave(phase, 1 - progress);
    } else {  // noise, without the frequencies above the pitch
      const double weight = 1 - std::exp(-2 * std::numbers::pi * pitch / kSampleRate);
      filtered += (std::uniform_real_distribution(-1.0, 1.0)(random) - filtered) * weight;
      filteredTwice += (filtered - filteredTwice) * weight;
      sound[i] = filteredTwice * (1 - progress) * (1 - progress) * 2;
    }
    sound[i] *= std::min(1.0, double(i) / (0.003 * kSampleRate));  // no click at the start
  }
  return sound;
}

// If a note continues after the end of the music, the rest is added at its beginning. So the music
// can repeat without a gap.
void addNote(const Note& note, std::vector<double>& sound) {
  auto index = size_t(note.start * kSampleRate);
  for (const double value : soundOf(note)) sound[index++ % sound.size()] += value * note.volume;
}

void write(const std::filesystem::path& path, const std::vector<double>& sound) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  auto writeNumber = [&](uint32_t value, int bytes) {
    for (; bytes > 0; --bytes, value >>= 8) file.put(char(value));
  };
  const auto size = uint32_t(sound.size() * 2);
  file << "RIFF", writeNumber(size + 36, 4), file << "WAVEfmt ", writeNumber(16, 4);
  writeNumber(1, 2), writeNumber(1, 2), writeNumber(kSampleRate, 4),
      writeNumber(kSampleRate * 2, 4), writeNumber(2, 2), writeNumber(16, 2);
  file << "data", writeNumber(size, 4);
  for (double value : sound) writeNumber(uint32_t(int(std::tanh(value) * 32000)), 2);
  file.close();
  if (!file) throw std::runtime_error("cannot write " + path.string());
}

std::vector<std::string> remainingWords(std::istream& line) {
  return {std::istream_iterator<std::string>(line), {}};
}

struct Piece {
  std::vector<std::string> names;       // "3-BGM:-2" is the same, two semitones lower
  double stepSeconds = 0;               // 0: no music
  size_t previousSteps = 0, steps = 0;  // in the parts before, and in this one
  std::vector<Note> notes;
};

void writeSounds(const Piece& piece, const std::filesystem::path& folder) {
  double seconds = piece.stepSeconds * double(piece.previousSteps + piece.steps);
  if (!piece.stepSeconds)
    for (auto& note : piece.notes) seconds = std::max(seconds, note.start + note.seconds);
  for (auto& name : piece.names) {
    const auto colon = name.find(':');
    const double pitchFactor =
        colon == name.npos ? 1 : std::exp2(std::stod(name.substr(colon + 1)) / 12);
    std::vector<double> sound(size_t(seconds * kSampleRate) + 1);
    for (Note note : piece.notes) {
      if (note.wave != "noise") note.pitch *= pitchFactor, note.endPitch *= pitchFactor;
      addNote(note, sound);
    }
    write(folder / (name.substr(0, colon) + ".wav"), sound);
  }
}

// Reads a note of a sound: its start, seconds, pitch and volume, such as "wood 0.1 0.3 C5>G5 0.4".
void readNote(std::istringstream& line, const std::string& wave, Piece& piece) {
  Note note{wave};
  std::string pitch;
  line >> note.start >> note.seconds >> pitch >> note.volume;
  const auto glide = pitch.find('>');
  note.pitch = readPitch(pitch.substr(0, glide));
  note.endPitch = glide == pitch.npos ? note.pitch : readPitch(pitch.substr(glide + 1));
  piece.notes.push_back(note);
}

// Reads a track of music, such as "wood 0.1 2 C4 . E4+G4 .": the volume, the steps that each note
// lasts, and the notes. They are repeated until this part of the music ends.
void readTrack(std::istringstream& line, const std::string& wave, Piece& piece) {
  double volume, noteSteps;
  line >> volume >> noteSteps;
  const auto chords = remainingWords(line);
  for (size_t i = 0; i < piece.steps && !chords.empty(); ++i) {
    std::istringstream chord(chords[i % chords.size()]);
    for (std::string name; std::getline(chord, name, '+');)
      if (name != ".") {
        const double pitch = readPitch(name),
                     start = double(piece.previousSteps + i) * piece.stepSeconds;
        piece.notes.push_back({wave, start, noteSteps * piece.stepSeconds, pitch, pitch, volume});
      }
  }
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) return 2;
  std::ifstream file(arguments[1]);
  Piece piece;
  for (std::string line; std::getline(file, line);) {
    std::istringstream words(line);
    std::string keyword;
    if (!(words >> keyword) || keyword[0] == '#') continue;
    if (keyword == "sound" || keyword == "music") {
      writeSounds(piece, arguments[2]);
      piece = {};
      if (keyword == "music") words >> piece.stepSeconds >> piece.steps;
      piece.names = remainingWords(words);
    } else if (keyword == "then") {
      piece.previousSteps += piece.steps;
      words >> piece.steps;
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
