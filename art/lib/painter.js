// Turns SVG text into picture files with render.py.
import { spawn } from 'node:child_process';
import { cpus } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { ART } from './files.js';
import { PYTHON } from './tools.js';

export const PAINTER = join(ART, 'lib', 'render.py');

const environment = {
  ...process.env,
  FONTCONFIG_FILE: join(ART, 'fonts', 'fonts.conf'),
  RAYON_NUM_THREADS: '1', // the pictures themselves already run side by side
};

const paintInTurn = (jobs, onDone) =>
  new Promise((resolve, reject) => {
    const painter = spawn(PYTHON, [PAINTER], { env: environment });
    const complaints = [];
    let done = 0;
    painter.stderr.on('data', (text) => complaints.push(text));
    createInterface({ input: painter.stdout }).on('line', () => onDone(jobs[done++]));
    painter.on('close', (code, signal) =>
      code === 0 ? resolve() : reject(new Error(`render.py: ${signal ?? complaints.join('')}`)),
    );
    painter.stdin.on('error', () => {}); // 'close' tells what went wrong
    for (const job of jobs) painter.stdin.write(JSON.stringify(job) + '\n');
    painter.stdin.end();
  });

/** Draws jobs { svg, scale, file } on all cores and calls onDone(job) after each. */
export const paint = async (jobs, onDone = () => {}) => {
  const cores = Math.min(cpus().length || 1, jobs.length);
  const shares = Array.from({ length: cores }, (_, i) => jobs.filter((_, n) => n % cores === i));
  // Even after a failure, no painter may still be writing when the caller goes on.
  const results = await Promise.allSettled(shares.map((share) => paintInTurn(share, onDone)));
  const failure = results.find(({ status }) => status === 'rejected');
  if (failure) throw failure.reason;
};
