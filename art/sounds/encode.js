// Samples as sound files.
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { RATE } from './synth.js';

/** A 16-bit mono WAV file. */
export const wav = (samples) => {
  const file = Buffer.alloc(44 + samples.length * 2);
  file.write('RIFF');
  file.writeUInt32LE(36 + samples.length * 2, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16); // length of the format block
  file.writeUInt16LE(1, 20); // plain samples
  file.writeUInt16LE(1, 22); // one channel
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(RATE * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(samples.length * 2, 40);
  samples.forEach((sample, i) => file.writeInt16LE(Math.round(sample * 32767), 44 + i * 2));
  return file;
};

// MP3 adds silence at both ends. Only with a variable bit rate (sox takes a negative number for it),
// and only into a real file, is a header written that tells players to skip it: a loop needs that.
const VARIABLE_RATE = '-3.5';

export const mp3 = (samples) => {
  const folder = mkdtempSync(join(tmpdir(), 'grovanta-'));
  const file = join(folder, 'tune.mp3');
  try {
    const words = ['-t', 'wav', '-', '-C', VARIABLE_RATE, '--comment', '', file];
    const sox = spawnSync('sox', words, { input: wav(samples) });
    if (sox.status !== 0) throw new Error(`sox could not write an MP3 file: ${sox.stderr}`);
    return readFileSync(file);
  } finally {
    rmSync(folder, { recursive: true });
  }
};
