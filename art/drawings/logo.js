// The game's name and its icon.
import { linear, radial, shaded } from '../lib/gradients.js';
import { framed, place } from '../lib/layout.js';
import { INK, lettering, line, path, rays, rect } from '../lib/shapes.js';
import { character } from './characters.js';

export const LOGO_SIZE = [230, 64];

// The word, its size and base line, and where a pair of leaves sprouts from it.
const WORDS = {
  en: { word: 'Grovanta', size: 54, base: 53, sprout: [84, 26] },
  fa: { word: 'گــروانــتــا', size: 50, base: 42, sprout: [143, 25] }, // drawn out to fill the width
};

const leaf =
  path('M0 0Q0 -17 22 -17Q21 1 0 0Z', shaded('#6cc02c'), 2.5) +
  line('M3 -2L14 -11', '#3f8a28', 1.5);

export const logo = (language) => {
  const { word, size, base, sprout } = WORDS[language];
  const layer = (down, fill, ink) =>
    lettering(word, LOGO_SIZE[0] / 2, base + down, size, fill, ink);
  return (
    place(...sprout)(place(0, 0, [-0.7, 0.7])(leaf) + leaf) +
    layer(3.5, INK, 8.8) +
    layer(0, '#d8581a', 8) +
    layer(-2, linear(['#fffbd0', '#ffd83a', '#ff9a1f']), 0)
  );
};

/** On a 100 square: close up, so that the face can be told in a task bar. */
export const appIcon = () =>
  framed(
    [2, 2, 96, 96, 20],
    4,
    rect(0, 0, 100, 100, 0, radial(['#d8f8a0', '#4aa82c'], 0.5, 0.5, 0.7), 0) +
      path(rays(50, 55, 80), '#ffffff/0.2', 0) +
      place(50, 66, 0.55)(place(-128, -148)(character('Apple', 7))),
  );
