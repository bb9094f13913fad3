// The files that a live reads: charts, stage events, faces and mouths. Each holds some tracks of a take. Their records
// are those of game/live/data.
#pragma once

#include "engine/json.h"
#include "game/timeline/take.h"

namespace Pavorine {
struct PVExportKey {
  int frame = 0;  // at 60 frames a second; it says when the record is due
  bool facialLoadFlag = false;
  std::optional<Json> scoreKey, eventKey, facialKey, lipSyncKey, danceKey;  // the one that fits the type of the track
  FIELDS(PVExportKey, frame, facialLoadFlag, scoreKey, eventKey, facialKey, lipSyncKey, danceKey)
};
struct PVExportTrack {
  int id = 0;
  std::string type, name;
  int targetPosition = 0;  // formation position of a face or a mouth, 1 to 5
  std::vector<PVExportKey> keys;
  FIELDS(PVExportTrack, id, type, name, targetPosition, keys)
};
struct PVExportData {
  std::string targetMusicSource;
  int difficulty = 0;
  float bpm = 0;
  int beat1 = 0, beat2 = 0, measure = 0;
  double scoreOffset = 0;  // seconds that are added to the times of notes
  std::vector<PVExportTrack> tracks;
  FIELDS(PVExportData, targetMusicSource, difficulty, bpm, beat1, beat2, measure, scoreOffset, tracks)
};

// A track with records for a live.
struct PVRecordKey : PVKey {
  struct Member {
    std::string name;
    Json value;
    FIELDS(Member, name, value)
  };
  std::string KeyframeId;    // 16 hexadecimal digits, by which notes name a stage event; none: the export makes one
  std::vector<Member> data;  // {"facialType": 301, "FacialPresetIndex": 9}
  bool loadFlag = false;     // for the author of a face
  Ref<GameObject> note;      // shows a note of a chart to its author. Its place, from 0 to `noteArea`, is the note's
  static constexpr vec2 noteArea{PavorineConst::DefaultScreenWidth, PavorineConst::DefaultScreenHeight};
  FIELDS_OF(PVRecordKey, PVKey, KeyframeId, data, loadFlag, note)
};
class PVRecordTrack : public KeyedTrack<PVRecordKey> {
  FIELDS_OF(PVRecordTrack, KeyedTrack<PVRecordKey>, type, targetPosition)

 public:
  enum class Type { Score, LiveEvent, Facial, LipSync, Dance };
  Type type = Type::Score;
  int targetPosition = 0;
  std::string_view GetTrackType() const override;
  bool CanTween() const override { return false; }
  void SetName(int index) override;
  // A key with an id of its own. If the frame has one already, that stays as it is.
  PVRecordKey& AddRecord(int frame, std::vector<PVRecordKey::Member> data);
  Json RecordOf(const PVRecordKey& key) const;  // for a live
  PVExportTrack Export(bool withKeys = true) const;

  bool HasTarget() const override { return true; }
  // Notes around the frame are visible, see OnionSkinAt.
  void PreviewFrame(const Moment& moment) override;
  void Pass(const Passage& passage) override;  // keys are triggers; see TimelineData::TakeTrigger
  int Destroy(const Keys& removed) override;

 private:
  int RestingKey(const Moment& moment) const override;
};
NAMES(PVRecordTrack::Type, Score, LiveEvent, Facial, LipSync, Dance)

// A file of a live, made of some tracks of a take. The packer writes it for NAME.take.json, which is `like` the take:
//
//   {"like": "concerts/game-over", "PVLiveFile": {"type": "Facial", "targetPosition": 3}}
class PVLiveFile : public Component {
  FIELDS_OF(PVLiveFile, Component, type, targetPosition)

 public:
  PVRecordTrack::Type type = PVRecordTrack::Type::Score;
  int targetPosition = 0;  // 0: all
};
PVExportData Export(PVTakeData& take, const PVLiveFile* file = nullptr);  // without a file: all tracks

// How a note of a chart looks while the author works at another frame: notes that come are tinted and fade in, those
// behind fade out. None: it is hidden.
std::optional<Color> OnionSkinAt(float frame, int noteFrame, float before, float after);
}  // namespace Pavorine
