// Everything that goes into the output folder.
import { readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { sheets } from './drawings/sheets.js';
import { emitters } from './emitters.js';
import { ART, hashOfFolder } from './lib/files.js';
import { undrawnAmong } from './lib/wanted.js';
import { pictures, standIn, toSvg } from './pictures/index.js';
import { skeletons } from './skeletons.js';
import { sounds } from './sounds/index.js';

const json = (value) => JSON.stringify(value) + '\n';

/** The files of a picture, each with its scale. A name that carries a scale is stored just so. */
const scaledFiles = (name, scales) => {
  const [, ownScale] = name.match(/@(\d)x\./) ?? [];
  if (ownScale) return [[name, +ownScale]];
  return scales.map((scale) => [
    scale === 1 ? name : name.replace(/\.\w+$/, `@${scale}x$&`),
    scale,
  ]);
};

const orderPictures = (workshop, entries, scales) => {
  const sizes = {};
  for (const [name, entry] of entries) {
    const { width, height, corner } = entry;
    sizes[name] = corner ? [width, height, corner] : [width, height];
    const svg = toSvg(entry);
    for (const [file, scale] of scaledFiles(name, scales)) workshop.draw(file, svg, scale);
  }
  workshop.put('sizes.json', json(sizes));
};

const orderData = (workshop) => {
  for (const { name, descriptor } of sheets) workshop.put(`${name}.json`, json(descriptor));
  for (const [name, contents] of Object.entries({ ...skeletons(), ...emitters() }))
    workshop.put(name, json(contents));
};

const orderFontsAndLicences = (workshop) => {
  workshop.put('LICENSE-noto-emoji.txt', readFileSync(join(ART, 'stock', 'LICENSE.txt')));
  for (const file of readdirSync(join(ART, 'fonts')).filter((name) => /\.(ttf|txt)$/.test(name)))
    workshop.put(`Fonts/${file}`, readFileSync(join(ART, 'fonts', file)));
};

const orderSounds = (workshop) => {
  const recipe = hashOfFolder(join(ART, 'sounds'));
  for (const [name, make] of sounds) workshop.order(name, recipe, make);
};

/** `wanted` are the picture names that the game asks for; undrawn ones get a stand-in. */
export const orderEverything = (workshop, scales, wanted) => {
  workshop.standIns = undrawnAmong(wanted, [...pictures.keys()]);
  const standIns = workshop.standIns.map((name) => [name, standIn(name)]);
  orderPictures(workshop, [...pictures, ...standIns], scales);
  orderData(workshop);
  orderFontsAndLicences(workshop);
  orderSounds(workshop);
};
