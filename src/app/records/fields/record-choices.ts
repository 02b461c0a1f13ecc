import { computed, type Signal } from '@angular/core';
import { answerTo, offered } from '../api/answers';
import { type Choice, type LookUp, withHeld } from './choice';
import { choicesFrom } from './choice-field';
import type { RecordApiService } from '../api/record-api.service';

export interface ChoiceRules<T> {
  /** The field that is kept of a record, and the one that is shown. */
  value: keyof T;
  text: keyof T;
  /** What is offered before anybody searches: everything, unless it is narrowed. */
  filters?: object;
  /** Those who stand in the record already: they stay, whatever the list says. */
  stored?: () => readonly Choice[];
}

/** Records of another kind to pick from. Searches are the server's, and find only who is active. */
export class RecordChoices<T extends object> {
  readonly all: Signal<readonly Choice[]>;

  constructor(
    private readonly api: RecordApiService<T>,
    private readonly rules: ChoiceRules<T>,
  ) {
    const { value, text, filters = {}, stored = () => [] } = rules;
    const listed = offered(api.search({ filters }));
    this.all = computed(() => withHeld(choicesFrom(listed(), value, text), stored()));
  }

  readonly search: LookUp = async (search) => {
    const query = { search, offset: 0, limit: 20, filters: { active: '1' } };
    const found = await answerTo(this.api.search(query));
    return found && choicesFrom(found, this.rules.value, this.rules.text);
  };
}
