// The flicker and scratches of an old film, laid over the story's slides. The widest screen is 855 x 480 here.
import { radial } from '../lib/gradients.js';
import { each, points } from '../lib/layout.js';
import { circle, line, path, rect } from '../lib/shapes.js';

// Larger than the slides, for it shakes. So soft a shade needs few pixels: its picture is stretched.
export const FILM_SIZE = { width: 880, height: 500 };
const [WIDTH, HEIGHT] = [FILM_SIZE.width / 4, FILM_SIZE.height / 4];
const vignette = radial(['#000000/0', '#000000/0/0.6', '#1a0c08/0.55'], 0.5, 0.5, 0.7);
const BLOT = 'M8 30Q4 14 20 10Q30 2 42 10Q58 14 52 30Q58 46 42 48Q30 60 20 50Q4 48 8 30Z';

export const FILM_PARTS = {
  film: [WIDTH, HEIGHT, () => rect(0, 0, WIDTH, HEIGHT, 0, vignette, 0)],
  scratch: [12, 480, () => line('M6 0Q2 120 7 240T5 480', '#ffffff/0.5', 1.6)],
  hair: [60, 60, () => line('M8 50Q10 8 34 14T52 44', '#1a0c08/0.6', 2)],
  dust: [
    60,
    60,
    () => each(points('12,14,3 40,30,5 24,48,2'), ([x, y, r]) => circle(x, y, r, '#1a0c08/0.5', 0)),
  ],
  spot: [60, 60, () => path(BLOT, '#ffffff/0.3', 0)],
};
