// The frames of cards. The game writes on them where src/features/cards/CardLayout.h says: change both together.
import { darker, lighter, mix } from '../lib/colour.js';
import { linear, radial, shaded } from '../lib/gradients.js';
import { bothSides, clip, each, place } from '../lib/layout.js';
import { border, circle, line, path, rays, rect, star } from '../lib/shapes.js';
import { emoji } from '../lib/stock.js';

const GOLD = '#ffc531';

// ---- ornaments: each sits at the foot of the picture on the right, and is mirrored ----

const leaf = (turn, size, colour) =>
  place(0, 0, size, turn)(path('M0 0Q-5 -6 0 -14Q5 -6 0 0Z', shaded(colour), 0.9 / size));

const gem = (radius, colour) =>
  circle(
    0,
    0,
    radius,
    radial([lighter(colour, 0.6), colour, darker(colour, 0.4)], 0.35, 0.3, 0.8),
    0.9,
  ) + circle(-radius * 0.3, -radius * 0.35, radius * 0.25, '#ffffff/0.85', 0);

const shard = (turn, size, colour) =>
  place(
    0,
    0,
    size,
    turn,
  )(path('M0 1L-3 -9L0 -15L3 -9Z', linear(['#ffffff', colour], 1, 0.4), 0.9 / size));

const spray = (piece, colour) =>
  piece(-78, 0.8, colour) + piece(-4, 1.15, colour) + piece(-42, 0.9, colour);

const sprout = () => spray(leaf, '#9ad84a');
const laurel = () => spray(leaf, GOLD);
const crystals = (colour) => () => spray(shard, colour);
const bracket = (colour) => () => path('M3 3V-15Q-4 -14 -4 -4Q-14 -4 -15 3Z', shaded(colour), 0.9);

// Eight materials, each plain and then adorned; then the veterans' and the heroes'.
// prettier-ignore
const MATERIALS = [
  // rim      plates     ornament             gem
  ['#7cb83c', '#f4fbdc', sprout,              '#ff6a5a'],
  ['#b06a30', '#fdeed0', bracket('#b8c4d0'),  '#8a98a8'],
  ['#9aaabb', '#fbfdff', bracket(GOLD),       '#4aa8f0'],
  ['#f5a81e', '#fff8dc', laurel,              '#ff4d5e'],
  ['#2fb4d0', '#f0feff', crystals('#7fe0f8'), '#3f7ff0'],
  ['#d4303c', '#ffe8d8', bracket(GOLD),       '#5ad06a'],
  ['#8a4ad0', '#f4e8ff', crystals('#d0a0ff'), '#ff6ac0'],
  ['#4c4068', '#2c2440', laurel,              '#c060ff'],
];
const TIERS = [
  ...MATERIALS.flatMap(([rim, plates, ornament, jewel]) => [
    { rim, plates },
    { rim, plates, ornament, jewel },
  ]),
  { rim: '#8fd0f8', plates: '#24408c', ornament: crystals('#9ad8ff'), jewel: '#ff8ae0' },
  { rim: GOLD, plates: '#9c1f38', ornament: laurel, jewel: '#ff4d5e' },
];

// ---- parts ----

const rounded = (x, y, width, height, r) =>
  `M${x + r} ${y}h${width - 2 * r}q${r} 0 ${r} ${r}v${height - 2 * r}q0 ${r} ${-r} ${r}` +
  `h${2 * r - width}q${-r} 0 ${-r} ${-r}v${2 * r - height}q0 ${-r} ${r} ${-r}Z`;

/** The same shape drawn the other way round, which makes it a hole in another. */
const hole = (x, y, width, height, r) =>
  `M${x + r} ${y}q${-r} 0 ${-r} ${r}v${height - 2 * r}q0 ${r} ${r} ${r}h${width - 2 * r}` +
  `q${r} 0 ${r} ${-r}v${2 * r - height}q0 ${-r} ${-r} ${-r}Z`;

const metal = (colour) =>
  linear(
    [
      lighter(colour, 0.55),
      colour,
      lighter(colour, 0.25),
      darker(colour, 0.1),
      darker(colour, 0.3),
    ],
    0.5,
    1,
  );

/** The card's body around a window [x, y, width, height, corner], through which the picture shows. */
const body = (width, height, corner, window, { rim, ornament }) => {
  const shape = rounded(0.9, 0.9, width - 1.8, height - 1.8, corner) + hole(...window);
  const [x, y, w, h, r] = window;
  const bevel = ornament ? '#ffe680' : lighter(rim, 0.6);
  const glint = (at, thickness) =>
    line(`M-5 ${at}l${width + 10} ${-width * 0.6}`, '#ffffff/0.3', thickness);
  return (
    border(x + 1.2, y + 1.2, w - 2.4, h - 2.4, r - 1.5, '#2a1408/0.22', 2) +
    path(shape, metal(rim), 0) +
    clip(path(shape, '#ffffff', 0), glint(height * 0.62, 9) + glint(height * 0.72, 2.5)) +
    line(rounded(2.3, 2.3, width - 4.6, height - 4.6, corner - 1.4), bevel, 1.1) +
    path(shape, 'none', 1.4)
  );
};

const plateFill = ({ rim, plates }) => linear([plates, plates, mix(plates, rim, 0.28)]);

const plate = (x, y, width, height, tier) =>
  rect(x, y + 1, width, height, 6, `${lighter(tier.rim, 0.6)}/0.8`, 0) +
  rect(x, y, width, height, 6, plateFill(tier), 1);

const banner = (tier) =>
  path('M11 5.5H87L91 13.5L87 21.5H11L7 13.5Z', '#2a1408/0.3', 0) +
  path('M11 4H87L91 12L87 20H11L7 12Z', plateFill(tier), 1.1);

/** At the lower corners of a window whose right one lies at x, y from the middle of the card's top. */
const ornaments = (middle, x, y, size, { ornament, jewel }) =>
  ornament ? bothSides(middle, 0)(place(x, y, size)(ornament() + gem(3.2, jewel))) : '';

const powerIcon = (x, y, size) => emoji('crossed-swords', x, y, size, size / 16);
const timeIcon = (x, y, size) => emoji('stopwatch', x, y, size, size / 16);

const studs = ({ ornament, jewel }) =>
  ornament ? each([7, 91], (x) => place(x, 12)(gem(2.6, jewel))) : '';

const upperPart = (tier) =>
  body(98, 133, 11, [6, 17, 86, 86, 7], tier) +
  banner(tier) +
  studs(tier) +
  ornaments(49, 41.5, 101.5, 1, tier);

// ---- frames, by the number of their tier. These lie over the picture. ----

/** 98 x 133. */
export const classic = (number) => {
  const tier = TIERS[number];
  return (
    upperPart(tier) +
    plate(5, 110, 49, 17.5, tier) +
    plate(56, 110, 37, 17.5, tier) +
    powerIcon(13, 118.8, 11) +
    timeIcon(62.5, 118.6, 9)
  );
};

/** 98 x 133, with one wide plate for the power. */
export const liveBattle = (number) =>
  upperPart(TIERS[number]) + plate(7, 107, 84, 21, TIERS[number]);

/** 60 x 80. */
export const small = (number) => {
  const tier = TIERS[number];
  return (
    body(60, 80, 8, [4.5, 4.5, 51, 54, 5], tier) +
    ornaments(30, 24.5, 57, 0.6, tier) +
    plate(5, 61.5, 50, 14, tier)
  );
};

// ---- The new art: a character without a background stands in front of its frame. ----

const light = (width, height, window, { rim }) => {
  const colour = lighter(rim, 0.3);
  return clip(
    path(rounded(...window), '#ffffff', 0),
    rect(
      0,
      0,
      width,
      height,
      0,
      radial(['#fffbe8', lighter(colour, 0.5), colour], 0.5, 0.5, 0.7),
      0,
    ) + path(rays(width / 2, height / 2, height), '#ffffff/0.28', 0),
  );
};

/** 119 x 133. */
export const newBacking = (number) => {
  const [tier, window] = [TIERS[number], [6, 6, 107, 121, 9]];
  const corner = tier.ornament
    ? place(111, 8, [1, -1])(tier.ornament() + gem(3.2, tier.jewel))
    : '';
  return light(119, 133, window, tier) + body(119, 133, 14, window, tier) + corner;
};

const CREAM = { rim: '#f0b050', plates: '#fffbe8' };

/** 119 x 133: what lies in front of the character again. */
export const newPlates = () =>
  rect(3, 3, 46, 18, 9, plateFill(CREAM), 1.3) +
  powerIcon(12.5, 12, 11) +
  path(star(103, 118.5, 15, 0.62), shaded('#f5901e'), 1.3);

/** Apart from the others, for not every card tells how long it rests. */
export const newTimePlate = () =>
  rect(3, 114, 42, 16, 8, plateFill(CREAM), 1.3) + timeIcon(11.5, 122, 9.5);

/** 60 x 80. */
export const newSmall = (number) =>
  light(60, 63, [4.5, 4.5, 51, 54, 5], TIERS[number]) + small(number);
