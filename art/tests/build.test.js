import assert from 'node:assert/strict';
import { execFile } from 'node:child_process';
import * as fs from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { promisify } from 'node:util';
import { ART, filesIn } from '../lib/files.js';

/** Empty sources and output folder, and a build of a few files. */
const project = (context) => {
  const root = fs.mkdtempSync(join(tmpdir(), 'grovanta-'));
  context.after(() => fs.rmSync(root, { recursive: true }));
  const [sources, out] = [join(root, 'src'), join(root, 'out')];
  fs.mkdirSync(sources);
  const words = [join(ART, 'build.js'), out, '--sources', sources, '--only', 'Navbar/|sizes'];
  return {
    out,
    build: async () => (await promisify(execFile)(process.execPath, words)).stdout,
    writeSource: (text) => fs.writeFileSync(join(sources, 'Bar.cpp'), text),
  };
};

const changeTimes = (folder) => filesIn(folder).map((file) => [file, fs.statSync(file).mtimeMs]);

test('of two runs at once, one does the work and the other finds it done', async (context) => {
  const { build } = project(context);
  const outputs = await Promise.all([build(), build()]);
  assert.equal(outputs.filter((text) => text.includes('up to date')).length, 1);
});

test('only what is missing is made again', async (context) => {
  const { out, build, writeSource } = project(context);
  await build();
  const before = changeTimes(out);
  writeSource('"Navbar/GV-navbar-gold.png"');
  await build();
  assert.deepEqual(changeTimes(out), before);

  fs.rmSync(join(out, 'Navbar/GV-navbar-gold@2x.png'));
  assert.match(await build(), / 1 files made/);
});

test('an undrawn name has a stand-in and a line for as long as it is wanted', async (context) => {
  const { out, build, writeSource } = project(context);
  const standIn = join(out, 'Navbar/new@2x.png');
  writeSource('\nshow("Navbar/new.png");');
  for (const run of ['first', 'idle'])
    assert.match(await build(), /Not drawn yet: Navbar\/new.png \(src\/Bar.cpp:2\)/, run);
  assert.ok(fs.existsSync(standIn));
  assert.ok(JSON.parse(fs.readFileSync(join(out, 'sizes.json')))['Navbar/new.png']);

  writeSource('');
  assert.doesNotMatch(await build(), /Not drawn/);
  assert.ok(!fs.existsSync(standIn));
});
