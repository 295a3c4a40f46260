// The valley that the village stands in, 570 x 360. Narrow screens show x from 45 to 525, low ones y from 20 to 340.
import { darker, lighter, mix } from '../lib/colour.js';
import { linear, radial, shaded } from '../lib/gradients.js';
import { clip, dice, each, place, points, repeat } from '../lib/layout.js';
import { INK, circle, ellipse, line, path, rect, tube } from '../lib/shapes.js';
import { emoji } from '../lib/stock.js';
import { SEASONS, grass, sky, tree } from './scenery.js';

const [WIDTH, HEIGHT] = [570, 360];

// [x, y, half width] of the ground under each building. src/features/home/HomeLayout.h has the same places.
const PLOTS = Object.values({
  military: [152, 186, 50],
  battle: [262, 178, 60],
  tribe: [374, 180, 56],
  mine: [474, 204, 56],
  quest: [146, 286, 42],
  cards: [238, 312, 54],
  shop: [352, 306, 46],
  mail: [424, 272, 24],
});
const SQUARE = [296, 214, 56, 19];
const ROADS = [
  'M-10 226Q70 206 150 212Q230 220 296 214Q370 206 420 216Q456 226 474 208',
  'M152 190Q152 204 162 213M262 182Q264 200 280 210M374 184Q374 200 364 210',
  'M296 220Q306 270 300 310Q296 340 310 370',
  'M146 290Q160 326 238 324Q270 324 300 330Q340 326 352 312',
  'M392 214Q398 254 420 270',
];
const POND = 'M580 222Q540 214 516 236Q470 240 462 272Q452 296 424 312Q398 340 420 370H580Z';
const CLIFF =
  'M418 176Q424 146 446 138Q452 116 482 112Q506 96 540 100L580 94V226Q540 232 516 218Q470 190 418 176Z';

const LOOKS = {
  summer: { sky: '#4db8f0', water: ['#8fe4ff', '#2f9ad8'], crop: 'strawberry' },
  fall: { sky: '#6cb0e0', water: ['#9adce8', '#3a8cb8'], crop: 'tangerine' },
  winter: { sky: '#8ab4dc', water: ['#eaf8ff', '#a4d4f0'], isFrozen: true },
  norouz: { sky: '#5cc8f4', water: ['#9aecff', '#3ab0e0'], crop: 'tulip' },
};

// Scenery has no black outline, so that what can be touched stands out from it.
const soft = (drawing, colour) => drawing.replaceAll(INK, colour);

const mountain = ([x, top, half], rock) => {
  const foot = 150;
  const ridge = `L${x - half * 0.08} ${top + 22}L${x + half * 0.12} ${top + 40}L${x} ${foot}`;
  const shape = `M${x - half} ${foot}L${x - 5} ${top + 3}Q${x} ${top - 2} ${x + 5} ${top + 3}L${x + half} ${foot}Z`;
  const snow = place(
    x,
    top,
  )(path('M-40 -4V22L-20 17L-12 25L-3 18L7 27L14 18L40 24V-4Z', '#ffffff/0.92', 0));
  const shade = path(`M${x} ${top}${ridge}H${x + half}V${top}Z`, '#3c4c9a/0.16', 0);
  return (
    path(shape, linear([rock, mix(rock, '#e4f6f0', 0.7)]), 0) +
    clip(path(shape, '#ffffff', 0), snow + shade)
  );
};

const distance = (season, look) =>
  sky(WIDTH, 190, look.sky) +
  circle(350, 96, 110, radial(['#fffbd0/0.9', '#fffbd0/0.3/0.4', '#fffbd0/0']), 0) +
  each(points('20,76,90 150,84,90 318,92,80 470,66,110'), (peak) => mountain(peak, '#b4d0f0')) +
  each(points('84,70,96 212,72,92 408,80,88 548,58,100'), (peak) => mountain(peak, '#8cb0e0')) +
  path(
    'M-10 124Q60 100 140 122Q210 106 290 124Q370 104 450 122L580 116V200H-10Z',
    mix(season.far[1], '#bfe6ee', 0.4),
    0,
  );

const wood = (season) => {
  const random = dice('wood');
  const row = (y, size, count, haze) => {
    const veil = (colours) => colours.map((colour) => mix(colour, '#bfe6ee', haze));
    const hazy = { ...season, crown: veil(season.crown), pine: veil(season.pine) };
    const trees = repeat(count, (i) =>
      tree(
        (i * WIDTH) / (count - 1) + random() * 10 - 5,
        y + Math.sin(i * 0.7) * 3,
        size + random() * 0.1,
        {
          pine: random() > 0.4,
          season: hazy,
        },
      ),
    );
    return soft(trees, darker(hazy.pine[2], 0.1));
  };
  return row(136, 0.26, 44, 0.4) + row(149, 0.36, 32, 0.12);
};

const meadow = (season) =>
  path(
    'M-10 150Q130 136 280 146Q420 136 580 150V370H-10Z',
    linear([season.far[0], ...season.near]),
    0,
  ) +
  each(
    points('60,262,80,20 210,246,70,14 360,244,50,12 150,348,110,16 370,350,70,14'),
    ([x, y, rx, ry]) => ellipse(x, y, rx, ry, `${season.grass}/0.09`, 0),
  ) +
  grass(WIDTH, 160, HEIGHT, 'meadow', season.grass, 170, season.flowers);

// All edges come first, so that roads, plots and the square run into each other.
const trodden = ({ edge, middle, dots }) => {
  const ground = (colour, more) =>
    each(ROADS, (road) => line(road, colour, 14 + 2 * more)) +
    each(PLOTS, ([x, y, half]) => ellipse(x, y, half + more, half * 0.27 + more, colour, 0));
  const [x, y, rx, ry] = SQUARE;
  const stone = mix(middle, '#d8d4d0', 0.7);
  const joints = (share) => `M${x - rx * share} ${y}a${rx * share} ${ry * share} 0 1 0 0 -0.1`;
  return (
    place(0, 1.2)(ground(edge, 1.4)) +
    ground(mix(edge, middle, 0.4), 1.2) +
    ground(middle, 0) +
    each(
      ROADS,
      (road) =>
        place(2, -2)(line(road, dots, 2.4, '2 19')) + place(-3, 3)(line(road, dots, 1.8, '1 13')),
    ) +
    ellipse(x, y + 1.5, rx + 1.5, ry + 1.5, darker(stone, 0.35), 0) +
    ellipse(x, y, rx, ry, darker(stone, 0.14), 0) +
    each([0.9, 0.7, 0.5, 0.3], (share) => line(joints(share), lighter(stone, 0.3), 3, '5 4.4'))
  );
};

const cliff = (season) => {
  const turf =
    'M410 170Q428 158 436 150Q452 150 456 134Q474 122 490 124Q512 108 540 112L580 106V80H410Z';
  const cracks = 'M500 126l-4 22l6 16M520 120l3 26l-5 30l4 22M464 136l-4 20M566 118l-3 30l5 30';
  return (
    soft(path(CLIFF, linear(['#b4b8cc', '#9498b4', '#787c9c']), 1.5), '#5c6080') +
    clip(
      path(CLIFF, '#ffffff', 0),
      line(cracks, '#5c6080/0.5', 1.5) +
        place(0, 3)(path(turf, '#3c4060/0.25', 0)) +
        path(turf, linear(season.near), 0),
    )
  );
};

const water = (season, { water: [light, deep], isFrozen }) => {
  const lily = ([x, y, size]) =>
    place(x, y, [size, size * 0.5])(
      soft(path('M0 0L9 -4A10 10 0 1 0 9 4Z', shaded('#5cb038'), 1.4), '#2a6a30'),
    );
  const fall =
    path(
      'M532 101Q542 98 552 100Q556 170 556 232H528Q528 170 532 101Z',
      linear([light, '#ffffff', light], 1, 0),
      0,
    ) +
    line('M536 108V226M543 104V230M550 110V226', `${deep}/0.45`, 1.6, '16 11') +
    each(points('528,231,6 537,233,8 548,233,8 557,230,6'), ([x, y, r]) =>
      ellipse(x, y, r, r * 0.7, '#ffffff', 0),
    );
  return (
    line(POND, season.soil.edge, 10) +
    line(POND, season.soil.middle, 7.5) +
    soft(path(POND, linear([light, deep]), 1.4), darker(deep, 0.2)) +
    clip(path(POND, '#ffffff', 0), line(POND, '#ffffff/0.3', 9)) +
    line(
      'M520 262q7 -4 14 0t14 0M470 304q7 -4 14 0M524 318q7 -4 14 0t14 0M444 340q7 -4 14 0',
      '#ffffff/0.7',
      1.8,
    ) +
    fall +
    (isFrozen
      ? ''
      : each(points('548,288,1 534,296,0.7 476,282,0.7'), lily) +
        emoji('hibiscus', 547, 285, 10, 0))
  );
};

const fence = (x, y, count, slope) =>
  line(`M${x} ${y - 7}l${(count - 1) * 10} ${(count - 1) * slope}`, '#8d5426', 2.4) +
  repeat(count, (i) =>
    soft(
      place(x + i * 10, y + i * slope)(path('M-2 0V-10L0 -13L2 -10V0Z', shaded('#e0a860'), 1)),
      '#7a4420',
    ),
  );

const garden = (season, { crop, isFrozen }) => {
  if (isFrozen)
    return ellipse(78, 198, 14, 4, `${season.grass}/0.4`, 0) + emoji('snowman', 78, 183, 34, 0.8);
  const plant = (i) => {
    const [column, row] = [i % 4, Math.floor(i / 4)];
    return emoji(row ? crop : 'seedling', 59 + column * 11 - row * 3, 180 + row * 10, 9.5, 0.4);
  };
  return (
    soft(path('M54 178H99L95 199H47Z', linear(['#b8804c', '#9d6436']), 1.2), '#7a4420') +
    line('M55 186H94M52 196H92', '#6e3c1a/0.5', 2) +
    repeat(8, plant)
  );
};

const bush =
  (season) =>
  ([x, y, size]) =>
    place(
      x,
      y,
      size,
    )(
      ellipse(0, 1, 17, 4, '#1e3a10/0.2', 0) +
        path(
          'M-14 0Q-20 -10 -9 -12Q-6 -21 3 -17Q12 -19 12 -10Q20 -6 14 0Q0 3 -14 0Z',
          linear(season.crown),
          1.4,
        ) +
        each(points('-7,-6 2,-11 7,-4'), ([bx, by]) => circle(bx, by, 1.6, season.fruit, 0)),
    );

const flowers = ([x, y], i) =>
  each(points('0,0 6,3 -5,4'), ([dx, dy]) => {
    const petals = ['#ffffff', '#ff8fc0', '#ffe14d'][i % 3];
    return (
      line(`M${x + dx} ${y + dy}v4`, '#3f8a28', 1) +
      circle(x + dx, y + dy, 2.3, petals, 0) +
      circle(x + dx, y + dy, 0.9, '#f09a14', 0)
    );
  });

const boulder = ([x, y, size]) =>
  soft(
    place(x, y, size)(path('M-9 0Q-10 -8 -2 -9Q8 -11 10 0Q0 3 -9 0Z', shaded('#b0b0c0'), 1.2)),
    '#5c6080',
  );

const reeds = ([x, y]) =>
  place(
    x,
    y,
  )(
    line('M0 0Q-1 -8 -4 -14M2 0V-17M4 0Q5 -7 8 -12', '#3f8a28', 1.4) +
      line('M-4 -14l-1 -3M2 -16v-4', '#8d5426', 3),
  );

// The game flies a flag from its top.
const flagpole = (x, y) =>
  ellipse(x, y + 1, 11, 3.5, '#2a1408/0.2', 0) +
  rect(x - 8, y - 5, 16, 6, 2, shaded('#c8bca8'), 1.2) +
  rect(x - 5, y - 9, 10, 5, 1.5, shaded('#d8ccb4'), 1.2) +
  tube(`M${x} ${y - 9}V${y - 14}`, '#c98d4c', 1.2, 0.8);

// [x, y, size, is a pine], from the back to the front.
const TREES = points(
  '500,110,0.36,1 516,106,0.44,1 566,102,0.46,1 466,122,0.34,1 ' +
    '94,166,0.52,0 206,160,0.46,1 322,160,0.44,0 8,172,0.6,1 66,166,0.5,1 22,200,0.62,0 ' +
    '-6,300,0.7,1 118,372,0.66,0',
);
const BUSHES = points(
  '210,196,0.6 192,250,0.7 342,240,0.6 102,262,0.7 180,356,1.1 204,360,0.8 384,346,0.9',
);

export const valley = (seasonName) => {
  const [season, look] = [SEASONS[seasonName], LOOKS[seasonName]];
  const plants =
    each(BUSHES, bush(season)) +
    each(TREES, ([x, y, size, pine]) => tree(x, y, size, { pine, season }));
  const blossoms =
    each(
      points('116,232 226,232 326,188 372,230 450,238 128,326 266,344 340,342 404,296'),
      flowers,
    ) + each(points('466,262 446,300 508,240'), reeds);
  return (
    distance(season, look) +
    wood(season) +
    meadow(season) +
    cliff(season) +
    water(season, look) +
    trodden(season.soil) +
    garden(season, look) +
    (look.isFrozen ? '' : blossoms) +
    each(points('522,224,1 512,228,0.6 410,326,0.8'), boulder) +
    fence(2, 212, 10, -1) +
    flagpole(SQUARE[0], SQUARE[1] + 3) +
    soft(plants, darker(season.pine[2], 0.3))
  );
};
