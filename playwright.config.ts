import { defineConfig } from '@playwright/test';

const port = Number(process.env['PORT'] ?? 8123);
const isCI = !!process.env['CI'];

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: 4,
  timeout: 30_000,
  // Traces cost time, so a test only leaves one when it is run again. It has failed all the same.
  retries: isCI ? 1 : 0,
  failOnFlakyTests: true,
  reporter: isCI ? 'line' : 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    trace: 'on-first-retry',
    launchOptions: { executablePath: process.env['CHROMIUM'] },
  },
  webServer: {
    command: `node demo-crm/server.ts`,
    env: { PORT: String(port) },
    port,
    reuseExistingServer: false,
  },
});
