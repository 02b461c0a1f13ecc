// Runs on whatever Node the machine has: installs what is missing, then hands over to the newer
// Node that the project brings along, because the build tools need it.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { spawnSync } from 'node:child_process';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const stamp = join(root, 'node_modules', '.installed');
const wanted = createHash('sha256')
  .update(readFileSync(join(root, 'package-lock.json')))
  .digest('hex');

function run(command, args) {
  const { status, error } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (error) console.error(error.message);
  return status ?? 1;
}

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== wanted) {
  console.log('Installing packages …');
  const failed = run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  if (failed) process.exit(failed);
  writeFileSync(stamp, wanted);
}

const node = join(root, 'node_modules', '.bin', 'node');
process.exit(run(node, [join(root, 'scripts', 'tasks.ts'), ...process.argv.slice(2)]));
