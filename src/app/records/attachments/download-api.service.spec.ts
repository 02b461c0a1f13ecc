/*
 * Runs bytesOf against a mocked HTTP backend and checks, row by row, both what the promise gives
 * and what the user is told. A row's last entry is the complaint: undefined means that the blob
 * comes back and no toast is shown, anything else means no blob and exactly one toast of the kind
 * danger.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { requestProviders } from '../../../testing/requests';
import { TavToastService } from '../../core/toast.service';
import { DownloadApiService } from './download-api.service';

/**
 * The line break in front shows that white space before the first tag doesn't hide a page.
 */
const PAGE = '\n<!DOCTYPE html><title>Sign in</title>';
const REFUSAL = '{"status":false,"message":"Not for you."}';

const PDF = { file_name: 'Plan.pdf', filetype: 'application/pdf' };
const HTML = { file_name: 'Mail.html', filetype: 'text/html' };
/**
 * With a null type, only the ending of the file name tells that markup is expected here.
 */
const XML = { file_name: 'E-invoice.xml', filetype: null };
const JSON_FILE = { file_name: 'Plan.json', filetype: 'application/json' };

/** The server calls everything a web page that it has no other name for. */
it.each([
  ['a file', PDF, '%PDF-1.7', 'text/html', undefined],
  ['a web page that is attached', HTML, PAGE, 'text/html', undefined],
  ['XML that is attached', XML, '<invoice />', 'text/html', undefined],
  ['JSON that is attached', JSON_FILE, '{"status":"new"}', 'application/json', undefined],
  ['a refusal', PDF, REFUSAL, 'application/json', 'Not for you.'],
  ['a refusal by another name', PDF, REFUSAL, 'text/html', 'Not for you.'],
  ['a web page in place of the file', PDF, PAGE, 'text/html', ''],
  ['nothing', PDF, '', 'application/pdf', ''],
])('takes %s for what it is', async (_, file, content, type, complaint) => {
  const show = vi.fn();
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: TavToastService, useValue: { show } }],
  });
  // Held rather than awaited, as it can't settle before the flush below has answered the request.
  const arriving = TestBed.inject(DownloadApiService).bytesOf('expense', 7, file);
  const answer = new Blob([content], { type });
  TestBed.inject(HttpTestingController)
    .expectOne(() => true)
    .flush(answer);
  expect(await arriving).toBe(complaint === undefined ? answer : undefined);
  expect(show.mock.calls).toEqual(complaint === undefined ? [] : [[complaint, 'danger']]);
});
