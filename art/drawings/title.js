// The title picture: the team at sunrise. The loading screen moves its layers, so each is a picture of its own.
import { linear, radial } from '../lib/gradients.js';
import { each, place, points } from '../lib/layout.js';
import { path, rays, rect } from '../lib/shapes.js';
import { castle, darkCastle } from './buildings.js';
import { character } from './characters.js';
import { SEASONS, cloud, grass, tree } from './scenery.js';

// [fruit, level, x as a share of the width, size], from back to front
const TEAM = [
  ['Pear', 3, 0.13, 0.5],
  ['Grape', 4, 0.88, 0.5],
  ['Strawberry', 5, 0.3, 0.6],
  ['Orange', 6, 0.71, 0.6],
  ['Watermelon', 7, 0.505, 0.74],
];

/** On a 256 square. */
export const titleFighter = (number) => character(...TEAM[number - 1].slice(0, 2));

export const titleSky = (width, height) =>
  rect(0, 0, width, height, 0, radial(['#fff3b0', '#ffb238', '#e0583c'], 0.5, 0.55, 0.66), 0);

const MOUNTAINS =
  'M0 170L48 146L110 186L176 156L232 200L320 214L408 200L462 154L530 184L596 140L640 170V260H0Z';
const FAR_HILLS = 'M0 200Q60 176 114 176T220 206Q320 240 420 206Q472 176 526 176T640 200V300H0Z';
const NEAR_HILL = 'M-4 250Q320 206 644 250V364H-4Z';
const VERGE = 'M0 286Q320 264 640 286V360H0Z';

/** 640 x 360, open to the sky. Its lower edge is kept plain for the progress bar and the tip. */
export const titleLand = () =>
  cloud(112, 66, 0.85, 0.55) +
  cloud(172, 112, 0.45, 0.4) +
  cloud(532, 84, 0.75, 0.55) +
  cloud(596, 44, 0.45, 0.4) +
  path(MOUNTAINS, linear(['#d9705a', '#f5a860']), 0) +
  path(FAR_HILLS, linear(['#b9d456', '#7cb840']), 0) +
  place(76, 114, 0.38)(castle()) +
  place(488, 114, 0.38)(darkCastle()) +
  each(points('62,196,0.36 578,196,0.36'), (spot) => tree(...spot, { pine: true })) +
  each(points('48,232,0.56 592,232,0.56'), (spot) => tree(...spot)) +
  path(NEAR_HILL, linear(['#a4dc62', '#4f9a2c'])) +
  grass(640, 252, 278, 'title', SEASONS.summer.grass, 46) +
  path(VERGE, linear(['#4a9630', '#2c6a24']), 0);

/** Sun and team in one still picture, for banners. */
export const titleScene = (width, height) =>
  titleSky(width, height) +
  path(rays(width / 2, height * 0.45, width, 14), '#ffffff/0.14', 0) +
  path(
    `M0 ${height}V${height * 0.84}Q${width / 4} ${height * 0.76} ${width / 2} ${height * 0.82}T${width} ${height * 0.8}V${height}Z`,
    linear(['#a4dc62', '#5ca030']),
  ) +
  each(TEAM, ([fruit, level, x, size]) =>
    place(width * x, height * 0.97, size)(place(-128, -240)(character(fruit, level))),
  );
