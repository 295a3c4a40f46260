// Masks. FORMATS.md tells where each one is laid.
import { rect } from '../lib/shapes.js';
import { scene } from './entry.js';

/** The game shows what lies under the white window [x, y, width, height, corner] of a mask. */
const mask = (width, height, [x, y, w, h, corner = 0]) =>
  scene(
    width,
    height,
    () => rect(0, 0, width, height, 0, '#000000', 0) + rect(x, y, w, h, corner, '#ffffff', 0),
  );

// Masks that cover the screen exist once for each shape of screen, which is named upright.
const SCREENS = ['320x480', '320x512', '320x568', '360x480'];

// A screen's panel keeps this far from the edges, and half of its border lies inside it.
const PANEL_MARGIN = 5;
const HALF_BORDER = 1.5;

const screenMasks = (screen) => {
  const [height, width] = screen.split('x').map(Number);
  const inset = PANEL_MARGIN + HALF_BORDER;
  const below = (top) => mask(width, height, [inset, top, width - 2 * inset, height - inset - top]);
  return {
    [`General/GV-navIncluded${screen}mask.png`]: below(40 + HALF_BORDER),
    [`BattleItems/BattleMasks/mask${screen}.png`]: below(40 + HALF_BORDER),
    [`Tabbar/GV-tabbar-mask${screen}.png`]: below(55 + HALF_BORDER),
    [`Tabbar/GV-tabbar-search-mask${screen}.png`]: below(96),
  };
};

export default {
  ...Object.assign({}, ...SCREENS.map(screenMasks)),
  'Progressbars/Achievements/mask.png': mask(1004, 24, [498, 4, 502, 16]),
  'Auction/GV-auction-mask.png': mask(50, 50, [1, 1, 48, 48, 9]),
};
