// What the pages of the mine, the bank, the lab and the barracks show.
import { linear, shaded } from '../lib/gradients.js';
import { each, framed, place, points, repeat } from '../lib/layout.js';
import { circle, ellipse, line, rect, tube } from '../lib/shapes.js';
import { bank, mine, shadow } from './buildings.js';
import { SEASONS, cloud, grass, sky, tree } from './scenery.js';
import { coinHeap, openChest, potion, sack } from './things.js';

/** A framed patch of meadow for one building to stand on. */
export const plot = (width, height, isCloudy = true) => {
  const { far, near, grass: blades } = SEASONS.summer;
  const horizon = height * 0.42;
  const frame = [1, 1, width - 2, height - 2, 9];
  const view =
    sky(width, horizon + 24) +
    (isCloudy ? cloud(26, 44, 0.4) + cloud(width - 22, 62, 0.32) : '') +
    ellipse(width * 0.2, horizon + 34, width * 0.6, 42, linear(far), 0) +
    ellipse(width * 0.9, horizon + 36, width * 0.6, 40, linear(far), 0) +
    tree(10, horizon + 12, 0.5) +
    tree(width - 8, horizon + 14, 0.52, { pine: true }) +
    rect(0, horizon + 14, width, height, 0, linear(near), 0) +
    grass(width, horizon + 24, height, 7, blades, 26);
  return framed(frame, 2, view);
};

/** The largest mine, with its winding wheel at rest. */
export const deepMine = () =>
  mine(3) +
  place(100, -14)(
    repeat(3, (i) => place(0, 0, 1, i * 60)(tube('M-20 0H20', '#d09048', 3, 2))) +
      tube('M-22 0a22 22 0 1 0 44 0a22 22 0 1 0 -44 0Z', '#a89c94', 6) +
      circle(0, 0, 6, shaded('#ffc531'), 2.5),
  );

const SPOKES = '0,52 20,48 37,37 48,20 52,0';

const cobweb = () => {
  const ends = points(SPOKES);
  const ring = (share) => `M${ends.map(([x, y]) => `${x * share} ${y * share}`).join('L')}`;
  const threads = each(ends, ([x, y]) => `M0 0L${x} ${y}`) + each([0.35, 0.6, 0.85], ring);
  const spider =
    repeat(3, (i) => line(`M25 ${56 + i * 5}Q37 ${52 + i * 3} 49 ${56 + i * 5}`, '#43200f', 2)) +
    circle(37, 59, 6.5, '#5a3a6a', 2) +
    each([34.5, 39.5], (x) => circle(x, 59, 1.7, '#ffffff', 0));
  const web = `${threads}M37 37V54`;
  return line(web, '#43200f/0.55', 3.4) + line(web, '#ffffff', 1.6) + spider;
};

/** The bank with nothing in it (1), and with ever more gold before its door (2 to 4). */
export const bankAccount = (fill) =>
  bank() +
  [
    place(24, 99)(cobweb()),
    place(128, 134, 0.6)(sack(false)),
    place(2, 124, 0.7)(coinHeap(4)) + place(124, 126, 0.7)(sack(true)),
    place(2, 96, 1)(coinHeap(7)) +
      place(106, 100, 0.94)(openChest()) +
      place(72, 134, 0.62)(sack(true)),
  ][fill - 1];

/** A bench with flasks, on the 200 square. */
export const potionBench = () =>
  shadow(88) +
  each([28, 156], (x) => rect(x, 150, 16, 34, 4, shaded('#8d5426'), 4)) +
  place(2, 78, 0.66)(potion('#5ad04a')) +
  place(132, 78, 0.66)(potion('#8a5be8')) +
  place(42, 30, 1.16)(potion('#e0457a')) +
  rect(8, 139, 184, 19, 6, shaded('#c98d4c'), 4) +
  each(points('134,48,8 147,28,6 134,12,4 60,56,6 50,38,4'), ([x, y, r]) =>
    circle(x, y, r, '#ffb8d4/0.9', 2.5),
  );

/** Where a card may be put, on a 60 x 80 card. */
export const freeSlot = () =>
  rect(1, 1, 58, 78, 6, linear(['#fff8e2', '#ffe9b0']), 1.5) +
  line('M11 6H49Q54 6 54 11V69Q54 74 49 74H11Q6 74 6 69V11Q6 6 11 6Z', '#d8a860', 1.6, '4 4.2');

export const shutSlot = () => rect(1, 1, 58, 78, 6, linear(['#d8d4cc', '#b4aca0']), 1.5);

export const plus = () => tube('M50 26V74M26 50H74', '#ffffff', 14, 4);
