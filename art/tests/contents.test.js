// Mistakes in the tables that neither the build nor a contact sheet would show.
import assert from 'node:assert/strict';
import { dirname } from 'node:path';
import { test } from 'node:test';
import { emitters } from '../emitters.js';
import { picture } from '../lib/picture.js';
import { pictures } from '../pictures/index.js';
import { skeletons } from '../skeletons.js';
import { EFFECTS } from '../sounds/effects.js';
import { loudnessOf, mixDown } from '../sounds/mixer.js';

test('skeletons name only pictures that are drawn', () => {
  for (const [file, { slots }] of Object.entries(skeletons())) {
    const folder = file === 'Json/intro.json' ? 'IntroStory/Noises' : dirname(file);
    for (const { attachment } of slots)
      assert.ok(pictures.has(`${folder}/${attachment}.png`), `${file}: ${attachment}`);
  }
});

test('emitters have their picture, and endless ones never run out of particles', () => {
  for (const [file, { picture, duration, max, rate, life }] of Object.entries(emitters())) {
    assert.ok(pictures.has(picture), file);
    if (duration < 0) assert.ok(max >= rate * life[1], file);
  }
});

test('effects reach their loudness without clipping, and start and end in silence', () => {
  for (const [name, effect] of Object.entries(EFFECTS)) {
    const samples = mixDown(effect);
    assert.ok(Math.abs(loudnessOf(samples) - effect.loudness) < 2, `${name}: loudness`);
    assert.ok(!samples.some((sample) => Math.abs(sample) >= 1), `${name}: peak`);
    assert.ok(Math.abs(samples[0]) + Math.abs(samples.at(-1)) < 0.001, `${name}: ends`);
  }
});

test('rounding keeps the numbers of a compact path apart', () => {
  assert.match(
    picture('<path d="M1.23456 2l.067.601 1.999.5"/>', 4, 4),
    /d="M1\.23 2l\.067\.601 1\.999\.5"/,
  );
});
