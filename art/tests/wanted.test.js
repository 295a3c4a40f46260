import assert from 'node:assert/strict';
import { test } from 'node:test';
import { namesIn, undrawnAmong } from '../lib/wanted.js';

const CASES = [
  ['add<Image>({}, {.file = "Shop/4. Gold Pack.png"});', ['Shop/4. Gold Pack.png']],
  ['won ? "A/won.jpg" : "lost.png"', ['A/won.jpg', 'lost.png']],
  ['"Shop/ribbon 5%.png", "Home/rank@2x.png"', ['Shop/ribbon 5%.png', 'Home/rank@2x.png']],
  ['folder + "Shop/Star.png"', ['Shop/Star.png']],
  ['"Shop/"\n    "Star.png"', ['Shop/Star.png']],
  [`if (c == '"') show("A/b.png", 1'000);`, ['A/b.png']],
  ['open("https://a.example"); show("A/b.png");', ['A/b.png']],
  ['"Cards/" + name + ".jpg"', []],
  ['"General/mask" + postfix +\n    "mask.png"', []],
  ['folder / "shot.png"', []],
  ['"-pressed.png", " lvl1.png", "/x.png", "../x.png", "A/../../x.png"', []],
  ['"Avatars/Avatar{}.png", "Home/League-%d.png", "https://a.example/b.png"', []],
  ['// "A/b.png"\n/* "A/c.png" */ R"({"file": "A/d.png"})"', []],
  ['store("captcha.jpg"); // not art', []],
];

test('finds whole picture names and leaves fragments alone', () => {
  for (const [source, expected] of CASES) {
    const found = namesIn(source).map(([name]) => name);
    assert.deepEqual(found, expected, source);
  }
});

test('the end of a drawn name is not undrawn', () => {
  const wanted = ['Cards/fruits/Pear.png', 'fruits/Pear.png', 'fruits/Plum.png'];
  assert.deepEqual(undrawnAmong(wanted, ['Cards/fruits/Pear.png']), ['fruits/Plum.png']);
});
