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

constexpr int kRate = 22050;

// The wave of an instrument. 'phase' is in periods. 'left' is the remaining part of the note, from
// 1 to 0.
using Wave = double (*)(double phase, double left);

double tone(double phase) { return std::sin(phase * 2 * std::numbers::pi); }

const std::map<std::string, Wave> kWaves{
    {"sine", [](double p, double left) { return tone(p) * left * left; }},
    {"reed",
     [](double p, double left) { return (tone(p) + tone(3 * p) / 3 + tone(5 * p) / 5) * left; }},
    {"bell",
     [](double p, double left) {
       const double fall = std::pow(left, 3);
       return (tone(p) + 0.5 * tone(2.76 * p) * left + 0.25 * tone(5.4 * p) * fall) * fall;
     }},
    {"wood",
     [](double p, double left) {
       return (tone(p) + 0.4 * tone(4 * p) * std::pow(left, 8)) * std::pow(left, 5);
     }},
    {"pad",
     [](double p, double left) {
       const double swell = std::min({1.0, (1 - left) * 4, left * 3});
       return (tone(p) + tone(p * 1.004) + 0.3 * tone(p * 1.997)) * 0.5 * swell;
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
  static std::map<std::tuple<std::string, double, double, double>, std::vector<double>> known;
  std::vector<double>& sound = known[{note.wave, note.seconds, note.pitch, note.endPitch}];
  if (!sound.empty()) return sound;
  static std::mt19937 random(1);
  const auto wave = kWaves.at(note.wave);
  sound.resize(size_t(note.seconds * kRate));
  double phase = 0, smooth = 0, smoother = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double gone = double(i) / double(sound.size());
    const double pitch = note.pitch * std::pow(note.endPitch / note.pitch, gone);
    phase += pitch / kRate;
    if (wave) {
      sound[i] = wave(phase, 1 - gone);
    } else {  // noise, without the frequencies above the pitch
      const double open = 1 - std::exp(-2 * std::numbers::pi * pitch / kRate);
      smooth += (std::uniform_real_distribution(-1.0, 1.0)(random) - smooth) * open;
      smoother += (smooth - smoother) * open;
      sound[i] = smoother * (1 - gone) * (1 - gone) * 2;
    }
    sound[i] *= std::min(1.0, double(i) / (0.003 * kRate));  // no click at the start
  }
  return sound;
}

// If a note continues after the end of the music, the rest is added at its beginning. So the music
// can repeat without a gap.
void play(const Note& note, std::vector<double>& sound) {
  auto at = size_t(note.start * kRate);
  for (const double value : soundOf(note)) sound[at++ % sound.size()] += value * note.volume;
}

void write(const std::filesystem::path& path, const std::vector<double>& sound) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  auto number = [&](uint32_t value, int bytes) {
    for (; bytes > 0; --bytes, value >>= 8) file.put(char(value));
  };
  const auto size = uint32_t(sound.size() * 2);
  file << "RIFF", number(size + 36, 4), file << "WAVEfmt ", number(16, 4);
  number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4), number(2, 2), number(16, 2);
  file << "data", number(size, 4);
  for (double value : sound) number(uint32_t(int(std::tanh(value) * 32000)), 2);
  file.close();
  if (!file) throw std::runtime_error("cannot write " + path.string());
}

std::vector<std::string> allWords(std::istream& line) {
  return {std::istream_iterator<std::string>(line), {}};
}

struct Piece {
  std::vector<std::string> names;  // "3-BGM:-2" is the same, two semitones lower
  double beat = 0;                 // seconds of a step; 0: no music
  size_t before = 0, beats = 0;    // number of steps in the parts before, and in this one
  std::vector<Note> notes;
};

void finish(const Piece& piece, const std::filesystem::path& folder) {
  double seconds = piece.beat * double(piece.before + piece.beats);
  if (!piece.beat)
    for (auto& note : piece.notes) seconds = std::max(seconds, note.start + note.seconds);
  for (auto& name : piece.names) {
    const auto colon = name.find(':');
    const double higher =
        colon == name.npos ? 1 : std::exp2(std::stod(name.substr(colon + 1)) / 12);
    std::vector<double> sound(size_t(seconds * kRate) + 1);
    for (Note note : piece.notes) {
      if (note.wave != "noise") note.pitch *= higher, note.endPitch *= higher;
      play(note, sound);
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
  double volume, steps;
  line >> volume >> steps;
  const auto row = allWords(line);
  for (size_t i = 0; i < piece.beats && !row.empty(); ++i) {
    std::istringstream chord(row[i % row.size()]);
    for (std::string name; std::getline(chord, name, '+');)
      if (name != ".") {
        const double pitch = readPitch(name), start = double(piece.before + i) * piece.beat;
        piece.notes.push_back({wave, start, steps * piece.beat, pitch, pitch, volume});
      }
  }
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) return 2;
  std::ifstream file(arguments[1]);
  Piece piece;
  for (std::string line; std::getline(file, line);) {
    std::istringstream rest(line);
    std::string first;
    if (!(rest >> first) || first[0] == '#') continue;
    if (first == "sound" || first == "music") {
      finish(piece, arguments[2]);
      piece = {};
      if (first == "music") rest >> piece.beat >> piece.beats;
      piece.names = allWords(rest);
    } else if (first == "then") {
      piece.before += piece.beats;
      rest >> piece.beats;
    } else if (!kWaves.contains(first)) {
      throw std::runtime_error("unknown instrument: " + first);
    } else {
      (piece.beat ? readTrack : readNote)(rest, first, piece);
    }
  }
  finish(piece, arguments[2]);
} catch (const std::exception& error) {
  std::cerr << arguments[1] << ": " << error.what() << "\n";
  return 1;
}
