import type { Id } from '../../core/values';

/** A call that the CRM's voice assistant has made or taken. */
export interface CallLog {
  id: Id;
  call_id?: string | null;
  /** "1" for a call that the assistant has made. */
  direction?: string | number;
  from_number?: string | null;
  to_number?: string | null;
  call_ended_by?: string;
  created_at?: string;
  /** In minutes, with a fraction. */
  call_length?: string | number;
  /** In dollars. */
  price?: string | number;
  recording_url?: string | null;
  summary?: string | null;
  transcripts?: TranscriptEntry[] | null;
}

export interface TranscriptEntry {
  role: string;
  timestamp?: string;
  message: string;
}

/** Why a call ended: the badge's words, the same in every language, and its colour. */
export const callStatuses: Record<string, { name: string; class: string } | undefined> = {
  'customer-ended-call': { name: 'Customer Ended Call', class: 'success' },
  'assistant-ended-call': { name: 'Assistant Ended Call', class: 'info' },
  'assistant-said-end-call-phrase': { name: 'Assistant Said End Call Phrase', class: 'light' },
  'assistant-forwarded-call': { name: 'Assistant Forwarded Call', class: 'light' },
  'customer-busy': { name: 'Customer Busy', class: 'warning' },
  'customer-did-not-answer': { name: 'Customer Did Not Answer', class: 'warning' },
  'silence-timed-out': { name: 'Silence Timed Out', class: 'warning' },
  voicemail: { name: 'Voicemail', class: 'warning' },
  'max-duration-exceeded': { name: 'Max Duration Exceeded', class: 'warning' },
  'customer-did-not-give-microphone-permission': {
    name: 'No Microphone Permission',
    class: 'danger',
  },
  'twilio-failed-to-connect-call': { name: 'Twilio Connection Failed', class: 'danger' },
  'unknown-error': { name: 'Unknown Error', class: 'danger' },
};

/** Minutes with a fraction, as minutes and seconds: 1.5 reads 1:30. */
export function formatDuration(length: CallLog['call_length']): string {
  const seconds = Math.round(parseFloat(String(length)) * 60);
  if (Number.isNaN(seconds)) return '';
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
