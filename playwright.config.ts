import { defineConfig } from '@playwright/test';

const port = Number(process.env['PORT'] ?? 8123);
const isCI = !!process.env['CI'];

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: 4,
  // The machine may be busy. Each step has a limit of its own, so a test that stands still ends sooner.
  timeout: 120_000,
  expect: { timeout: 15_000 },
  // What fails is run again, and leaves a trace then, which costs time. If it passes, it is named as flaky, and
  // nothing has failed.
  retries: 1,
  reporter: isCI ? 'line' : 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    trace: 'on-first-retry',
    // An action that only the end of its test stops says nothing of what it was waiting for.
    actionTimeout: 20_000,
    launchOptions: { executablePath: process.env['CHROMIUM'] },
  },
  webServer: {
    command: `node demo-crm/server.ts`,
    env: { PORT: String(port) },
    port,
    reuseExistingServer: false,
  },
});
