// The village of a rival, whom the player may attack: his home tells his strength, and the heap beside it his gold.
import { place } from '../lib/layout.js';
import { castle, fort, home } from './buildings.js';
import { weather } from './scenery.js';
import { coinHeap, openChest, sack } from './things.js';

const heap = (x, y, size) => place(x, y, 0.9)(coinHeap(size));
const WEALTH = [
  () => heap(266, 136, 1),
  () => heap(270, 136, 4),
  () => place(268, 116, 0.9)(sack(true)) + heap(274, 142, 3),
  () =>
    place(266, 104)(openChest()) +
    heap(276, 144, 4) +
    place(14, 124, 0.85)(sack(true)) +
    heap(10, 144, 3),
];
const HOMES = [() => home(1), () => fort(3), () => fort(6), () => castle()];

/** Both from 1 to 4, on a ground of 373 x 240. */
export const rivalsWealth = (wealth) => WEALTH[wealth - 1]();
export const rivalsHome = (strength) => place(92, 36, 0.95)(HOMES[strength - 1]());
export const rivalsVillage = (wealth, strength) =>
  weather(1) + rivalsWealth(wealth) + rivalsHome(strength);
