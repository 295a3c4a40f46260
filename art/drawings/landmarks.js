// What stands in the village besides its houses, on the 200 square of the buildings.
import { linear, shaded } from '../lib/gradients.js';
import { each, framed, place, repeat } from '../lib/layout.js';
import { INK, circle, line, path, rect, tube } from '../lib/shapes.js';
import { emoji } from '../lib/stock.js';
import { shadow, stones } from './buildings.js';

const WOOD = '#b97434';

const post = (x, top, width = 16) => rect(x - width / 2, top, width, 184 - top, 4, shaded(WOOD), 5);

const letter =
  rect(-30, -20, 60, 40, 4, linear(['#ffffff', '#fff0d0']), 4) +
  line('M-28 -17L0 5L28 -17', INK, 3.5) +
  circle(0, 5, 7, '#e8433a', 2.5);

export const mailbox = () =>
  shadow(56) +
  post(100, 110, 22) +
  rect(44, 52, 112, 76, 8, shaded('#35a3e8'), 5) +
  rect(62, 74, 76, 14, 7, '#1c3050', 4) +
  path('M26 60L100 8L174 60L164 72L100 30L36 72Z', shaded('#e8433a'), 5) +
  path('M48 63L100 30L152 63Z', shaded('#8fd0f8'), 4) +
  place(104, 100, 1.05, -8)(letter) +
  stones(73, 172, 54);

const treasureMap =
  path(
    'M-58 -38L-20 -43L18 -37L58 -42L55 38L18 42L-20 37L-56 42Z',
    shaded('#ffe9bb', 0.5, 0.1),
    4,
  ) +
  path(
    'M-44 22Q-50 -18 -22 -24Q0 -34 24 -26Q50 -22 44 8Q36 32 6 26Q-22 36 -44 22Z',
    '#a4dc62',
    2.5,
  ) +
  line('M-32 14Q-24 -16 -6 0T22 -8', '#7a4526', 4, '1 8') +
  line('M20 -19L36 -3M36 -19L20 -3', '#e8433a', 6);

/** A board with a treasure map: here the quests begin. */
export const questBoard = () =>
  shadow(82) +
  each([44, 156], (x) => post(x, 40)) +
  rect(24, 46, 152, 104, 8, shaded('#8d5426'), 5) +
  place(100, 100, 1.08, -3)(treasureMap) +
  path('M8 50L30 18H170L192 50Z', shaded('#5aa82c'), 5) +
  line('M38 28H120', '#ffffff/0.4', 5) +
  emoji('compass', 160, 156, 52, 4);

const stripedBoard = (x, y, width, height) =>
  framed(
    [x, y, width, height, 5],
    4,
    rect(x, y, width, height, 0, '#fff3d8', 0) +
      repeat(6, (i) => path(`M${x + i * 32} ${y}h16l-16 ${height}h-16Z`, '#e8433a', 0)),
  );

/** Where a building will stand one day. */
export const buildingSite = () =>
  shadow(94) +
  each([44, 112], (x) => post(x, 52, 12)) +
  tube('M44 62L112 122M34 64H176', WOOD, 9, 4) +
  line('M164 68V96', INK, 3.5) +
  rect(146, 96, 36, 22, 5, shaded('#b8a890'), 4) +
  stones(136, 170, 54) +
  stones(145, 156, 36) +
  each([26, 126], (x) => post(x, 128, 12)) +
  stripedBoard(10, 134, 132, 28);
