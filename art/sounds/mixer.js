// Puts notes together into a finished sound: in a room, as loud as asked for, with clean ends.
import { RATE, play } from './synth.js';

/**
 * How loud each kind of sound is at its loudest, in decibels below full scale. Most of the time a
 * tune is much quieter than that.
 */
export const LOUDNESS = { music: -22, tap: -26, signal: -22, action: -20, fanfare: -17 };

const HIGHEST_PEAK = 0.8;
const SILENCE = 0.003; // a tail below this share of the peak is cut off
const FADE_OUT = 0.02;
const ROOM_SECONDS = 1.2; // until the room has died away

const samplesIn = (seconds) => Math.round(seconds * RATE);

const peakOf = (samples) => samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);

const mix = (notes) => {
  const end = Math.max(...notes.map(({ at, seconds }) => at + seconds));
  const sum = new Float32Array(samplesIn(end + ROOM_SECONDS));
  const played = new Map(); // a tune plays the same notes again and again
  for (const { at, volume, ...note } of notes) {
    const key = JSON.stringify(note);
    if (!played.has(key)) played.set(key, play(note));
    const [samples, start] = [played.get(key), samplesIn(at)];
    for (let i = 0; i < samples.length; i++) sum[start + i] += samples[i] * volume;
  }
  return sum;
};

/** Takes away what is slower than `hertz`, and with it any offset from zero. */
const highPass = (samples, hertz) => {
  const step = (2 * Math.PI * hertz) / RATE;
  let slow = 0;
  return samples.map((sample) => sample - (slow += step * (sample - slow)));
};

// Seconds that sound takes between two walls; none is a multiple of another, or the room would ring.
const WALLS = [0.0253, 0.0297, 0.0339, 0.0371, 0.0411, 0.0437];
const SCATTER = [0.005, 0.0017];

/** Adds `share` of reverberation: echoes that get duller each time, smeared into one another. */
const inRoom = (dry, share) => {
  let wet = new Float32Array(dry.length);
  for (const seconds of WALLS) {
    const ring = new Float32Array(samplesIn(seconds));
    const feedback = 0.001 ** (seconds / ROOM_SECONDS);
    for (let i = 0, dull = 0; i < dry.length; i++) {
      const at = i % ring.length;
      wet[i] += ring[at] / WALLS.length;
      dull += 0.5 * (ring[at] - dull);
      ring[at] = dry[i] + feedback * dull;
    }
  }
  for (const seconds of SCATTER) {
    const ring = new Float32Array(samplesIn(seconds));
    wet = wet.map((sample, i) => {
      const at = i % ring.length;
      const earlier = ring[at];
      ring[at] = sample + 0.6 * earlier;
      return earlier - 0.6 * ring[at];
    });
  }
  return dry.map((sample, i) => sample + share * wet[i]);
};

/** What rings past the end of a loop is heard over its start. */
const looped = (samples, seconds) => {
  const loop = new Float32Array(samplesIn(seconds));
  samples.forEach((sample, i) => (loop[i % loop.length] += sample));
  return loop;
};

const trimmed = (samples) => {
  const audible = peakOf(samples) * SILENCE;
  const last = samples.findLastIndex((sample) => Math.abs(sample) > audible);
  const fade = samplesIn(FADE_OUT);
  return samples.slice(0, last + 1).map((sample, i) => sample * Math.min(1, (last - i) / fade));
};

/** Decibels of the loudest fifth of a second. Deep notes count less, as they do for the ear. */
export const loudnessOf = (samples) => {
  const heard = highPass(samples, 150);
  const window = samplesIn(0.2);
  let [energy, most] = [0, 0];
  heard.forEach((sample, i) => {
    energy += sample ** 2 - (i < window ? 0 : heard[i - window] ** 2);
    most = Math.max(most, energy);
  });
  return 10 * Math.log10(most / window);
};

/** The samples of a sound. `room` is 0 for a dry one; `loop` is the length of a loop in seconds. */
export const mixDown = ({ notes, loudness, room, loop }) => {
  const sound = inRoom(highPass(mix(notes), 30), room);
  const samples = loop ? looped(sound, loop) : trimmed(sound);
  const gain = 10 ** ((loudness - loudnessOf(samples)) / 20);
  const safeGain = Math.min(gain, HIGHEST_PEAK / peakOf(samples));
  return samples.map((sample) => sample * safeGain);
};
