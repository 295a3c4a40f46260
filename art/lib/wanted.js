// Finds the names of pictures in the game's C++ sources.
import { existsSync, readFileSync } from 'node:fs';
import { dirname, relative } from 'node:path';
import { filesIn } from './files.js';

// Everything that may hold a quote. Only plain strings, with those that follow at once, are kept.
const TOKENS = new RegExp(
  [
    /\/\/.*/,
    /\/\*[^]*?\*\//,
    /\bR"(?<fence>\w*)\([^]*?\)\k<fence>"/,
    /'(?:\\.|[^'\\\n])'/,
    /(?<strings>(?:"(?:\\.|[^"\\\n])*"\s*)+)/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'g',
);

// Every step of the path starts with a letter or a digit. That rules out "/x.png", " lvl1.jpg" and
// "../x.png"; addresses and format strings have signs that no name has.
const WHOLE_NAME = /^([A-Za-z\d][\w .-]*\/)*[A-Za-z\d][\w .@%-]*\.(png|jpg)$/;
const PRINTF_FIELD = /%\d*[ds]/;
const APPENDED = /(\+=?|<<|\/)\s*$/;
const EXEMPT = '// not art';

/** The whole picture names in a source text, as [name, line number]. */
export const namesIn = (source) => {
  const lines = source.split('\n');
  const names = [];
  for (const { groups, index } of source.matchAll(TOKENS)) {
    const name = groups.strings?.trim().slice(1, -1).replace(/"\s*"/g, '');
    if (!name || !WHOLE_NAME.test(name) || PRINTF_FIELD.test(name)) continue;
    const before = source.slice(0, index);
    const line = before.split('\n').length;
    const isTail = !name.includes('/') && APPENDED.test(before.slice(-200));
    if (!isTail && !lines[line - 1].includes(EXEMPT)) names.push([name, line]);
  }
  return names;
};

/** Picture name -> "file:line" of a place that asks for it. */
export const wantedIn = (folder) => {
  const files = existsSync(folder) ? filesIn(folder).filter((file) => /\.(cpp|h)$/.test(file)) : [];
  const wanted = new Map();
  for (const file of files) {
    const source = readFileSync(file, 'utf8');
    if (!/\.(png|jpg)"/.test(source)) continue;
    for (const [name, line] of namesIn(source))
      wanted.set(name, `${relative(dirname(folder), file)}:${line}`);
  }
  return wanted;
};

/** The end of a drawn name ("fruits/Pear.png") gets its start at run time, so it lacks nothing. */
export const undrawnAmong = (wanted, drawn) =>
  wanted.filter((name) => !drawn.some((known) => known.endsWith(name)));
