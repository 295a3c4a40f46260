// Walking folders, telling whether something changed, and writing files whole.
import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, readdirSync, renameSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The folder of the generator. */
export const ART = fileURLToPath(new URL('..', import.meta.url));

/** The game's own table of stations, by which the maps are drawn. */
export const QUEST_MAP = join(ART, '..', 'assets', 'tables', 'QuestMap.json');

/** Paths of all files below a folder, in text order; hidden ones are left out. */
export const filesIn = (folder) =>
  readdirSync(folder, { withFileTypes: true })
    .filter(({ name }) => !name.startsWith('.'))
    .flatMap((entry) => {
      const path = join(folder, entry.name);
      return entry.isDirectory() ? filesIn(path) : [path];
    })
    .sort();

/** A short text that changes whenever one of the given texts or buffers does. */
export const fingerprint = (...contents) => {
  const hash = createHash('sha1');
  for (const content of contents) hash.update(content);
  return hash.digest('base64').slice(0, 16);
};

export const hashOfFolder = (folder) =>
  fingerprint(...filesIn(folder).map((file) => readFileSync(file)));

/** Written beside and renamed, so that a running game never reads half a file. */
export const writeWhole = (file, contents) => {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.new`, contents);
  renameSync(`${file}.new`, file);
};
