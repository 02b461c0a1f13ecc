import { defineConfig } from '@playwright/test';

const port = Number(process.env['PORT'] ?? 8123);

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: 4,
  timeout: 30_000,
  reporter: process.env['CI'] ? 'line' : 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    trace: 'retain-on-failure',
    launchOptions: { executablePath: process.env['CHROMIUM'] },
  },
  webServer: {
    command: `node demo-crm/server.ts`,
    env: { PORT: String(port) },
    port,
    reuseExistingServer: false,
  },
});
