// What the practice phone shows for an advert: a lemonade that nobody sells. Its words are the phone's.
import { linear, radial } from '../lib/gradients.js';
import { each, points } from '../lib/layout.js';
import { circle, ellipse, line, path, rays, rect, tube } from '../lib/shapes.js';
import { emoji } from '../lib/stock.js';
import { character } from './characters.js';
import { stands } from './story.js';

const glass = () =>
  ellipse(240, 252, 58, 9, '#2a1408/0.2', 0) +
  tube('M252 200L268 84L294 72', '#e8433a', 7) +
  emoji('lemon', 196, 108, 52, 3) +
  path('M190 110H290L278 244Q240 256 202 244Z', '#ffffff/0.6') +
  path('M196 134H284L274 240Q240 250 206 240Z', linear(['#fff07a', '#ffb81c']), 0) +
  each(points('208,140 246,148 224,174'), ([x, y]) => rect(x, y, 26, 24, 6, '#ffffff/0.6', 0)) +
  each(points('220,222,4 256,208,5 242,230,3 264,184,3'), ([x, y, r]) =>
    circle(x, y, r, '#ffffff/0.7', 0),
  ) +
  line('M203 122L211 226', '#ffffff/0.8', 4);

/** 480 x 320. The phone's bar covers the top, and its slogan the bottom. */
export const advert = () =>
  rect(0, 0, 480, 320, 0, radial(['#c8f4ff', '#35b8e8'], 0.5, 0.5, 0.7), 0) +
  path(rays(240, 170, 340, 16), '#ffffff/0.25', 0) +
  path('M-10 236Q240 200 490 236V330H-10Z', linear(['#ffe9a8', '#f4c060'])) +
  emoji('palm-tree', 44, 170, 150, 3) +
  emoji('sailboat', 428, 198, 50, 2) +
  glass() +
  stands(132, 258, 0.5, character('Lemon', 1)) +
  stands(346, 258, -0.46, character('Strawberry', 1));
