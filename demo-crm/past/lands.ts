/** Where customers come from: names, streets and trades as one meets them there. */
export interface Land {
  /**
   * The two-letter country code of ISO 3166 in capitals, hence GB and not UK. It differs in each
   * entry of LANDS, so it can serve as a key, which the language cannot.
   */
  code: string;
  /**
   * The English name of the language in small letters, not a locale code such as "de". GB and US
   * share "english", so a search by language finds the first of the two, and BR has plain
   * "portuguese" without a regional variant.
   */
  language: string;
  /**
   * The country code with its plus sign and the beginning of a number, as in "+49 30". There is no
   * space at the end, so whoever appends further digits has to add the separator. It belongs to
   * the whole land and not to a city: Hamburg and Leipzig share the same beginning. It has to stay
   * text, since a number would lose both the plus sign and the space.
   */
  phone: string;
  /** City, state and the first digits of its postal codes. */
  cities: [city: string, state: string, zip: string][];
  /** "#" is the number of the house. */
  streets: string[];
  /**
   * A second part for an address, such as a floor, a unit or a staircase, in the words of the
   * land. It is complete as it stands: unlike streets and companies it holds neither "#" nor "*".
   * There is one for each land, so addresses that use it within a land look alike. It may contain
   * a comma and a space, as "Hinterhof, 2. Stock" does, and therefore must not go through list().
   */
  annex: string;
  /**
   * The lists differ in length, ten names in most lands but eight in AE and JP, so an index has to
   * be drawn from the length of the list at hand. Many names begin with letters outside ASCII,
   * such as Élodie, Åsa or Şule. Take care when deriving anything from them: the plain
   * toLowerCase() turns the first letter of İbrahim into two characters, an i and a combining dot.
   */
  firstnames: string[];
  /**
   * Family names, which can also take the place of "*" in a company. Some consist of several
   * words, such as "van der Meer" or "De Santis", so a full name cannot be taken apart again at
   * its last space. Capitals are part of the spelling: "de Vries" begins with a small letter,
   * "McAllister" has a capital inside. As with the first names the lengths vary, from 8 in AE to
   * 16 in GB.
   */
  lastnames: string[];
  /** "*" is a family or a city. */
  companies: string[];
}

/**
 * Cuts a text at each comma that is followed by a space, so an entry must not contain that pair
 * itself, while single spaces as in "Old County Road" are kept. A comma and space at the end would
 * add an empty entry, and an empty text gives one empty entry rather than none. This constant has
 * to stand above LANDS, which calls it while the module loads; further down it would not be
 * initialised yet, and the import would throw.
 */
const list = (text: string) => text.split(', ');

/**
 * Each street has exactly one "#" and each company exactly one "*", placed where the language
 * wants it: "# Mill Lane", but "Lindenstraße #". A new entry should keep to that. The beginnings
 * of postal codes include their separator, so "LS1 ", "411 " and "80-" must not be trimmed. How
 * much is still to be added depends on the land: "203" needs two more digits for a German code,
 * "220-" four for a Japanese one. In AE it is empty, as there are no postal codes. Arabic and
 * Japanese names are written as arrays, without list().
 */
export const LANDS: Land[] = [
  {
    code: 'GB',
    language: 'english',
    phone: '+44 20',
    cities: [
      ['Leeds', 'West Yorkshire', 'LS1 '],
      ['Bristol', 'Avon', 'BS3 '],
      ['Norwich', 'Norfolk', 'NR2 '],
      ['Aberdeen', 'Scotland', 'AB10 '],
      ['Swansea', 'Wales', 'SA1 '],
    ],
    streets: list('# Mill Lane, # Station Road, # Queen’s Walk, # Tanner Street, # Harbour View'),
    annex: 'Unit 4',
    firstnames: list(
      'Harriet, Callum, Imogen, Rhys, Fiona, Alastair, Bethan, Dominic, Poppy, Graham',
    ),
    lastnames: list(
      'Whitfield, Ashworth, Pritchard, Holloway, Thackeray, Barnaby, Cartwright, Fenwick, Hargreaves, Langley, Merriman, Ormsby, Penrose, Radcliffe, Stanhope, Tilbury',
    ),
    companies: list(
      '* Joinery Ltd, * & Daughters, * Timber Merchants, * Veterinary Practice, * Print Works, The * Arms, * Roofing Ltd, * Solicitors LLP, * Garden Design, * Motor Repairs, * Ceramics, * Community Trust',
    ),
  },
  {
    code: 'US',
    language: 'english',
    phone: '+1 555',
    cities: [
      ['Portland', 'OR', '972'],
      ['Savannah', 'GA', '314'],
      ['Duluth', 'MN', '558'],
      ['Santa Fe', 'NM', '875'],
      ['Burlington', 'VT', '054'],
    ],
    streets: list('# Maple Avenue, # Railroad Street, # Old County Road, # Lakeshore Drive'),
    annex: 'Suite 210',
    firstnames: list('Madison, Tyler, Denise, Marcus, Kayla, Brent, Rosa, Wyatt, Latoya, Glenn'),
    lastnames: list(
      'Hutchins, Delgado, McAllister, Boyd, Vandermeer, Castillo, Prescott, Lambert, Okonkwo, Reinhardt, Sutherland, Tran, Whitaker, Yates, Zimmer, Calloway',
    ),
    companies: list(
      '* Hardware Co., * Family Dental, * & Sons Plumbing, * Coffee Supply Inc., * Orchards, * Logistics LLC, * Auto Body, * Brewing Company, * Solar Inc., * Realty Group, * Boat Works, * Public Library',
    ),
  },
  {
    code: 'DE',
    language: 'german',
    phone: '+49 30',
    cities: [
      ['Hamburg', 'Hamburg', '203'],
      ['Leipzig', 'Sachsen', '041'],
      ['Freiburg', 'Baden-Württemberg', '791'],
      ['Bremen', 'Bremen', '281'],
      ['Würzburg', 'Bayern', '970'],
    ],
    streets: list('Lindenstraße #, Am Hafen #, Mühlenweg #, Bahnhofstraße #, Gartenallee #'),
    annex: 'Hinterhof, 2. Stock',
    firstnames: list(
      'Anke, Jürgen, Katrin, Matthias, Sabine, Thorsten, Heike, Björn, Ulrike, Felix',
    ),
    lastnames: list(
      'Brandstätter, Köhler, Vogt, Petersen, Schönfeld, Ritter, Hagedorn, Lüders, Nowotny, Baumgärtner, Krüger, Ostermann, Seidel, Thielemann, Wulff, Zöllner',
    ),
    companies: list(
      '* Metallbau GmbH, Bäckerei *, * & Partner Steuerberater, Autohaus * GmbH, Schreinerei *, * Haustechnik GmbH & Co. KG, Buchhandlung *, * Spedition GmbH, Weingut *, Stadtwerke *, * Elektro e. K., Physiotherapie *',
    ),
  },
  {
    code: 'FR',
    language: 'french',
    phone: '+33 1',
    cities: [
      ['Nantes', 'Pays de la Loire', '440'],
      ['Lyon', 'Auvergne-Rhône-Alpes', '690'],
      ['Rennes', 'Bretagne', '350'],
      ['Dijon', 'Bourgogne', '210'],
    ],
    streets: list('# rue des Tanneurs, # avenue de la Gare, # quai du Port, # place du Marché'),
    annex: 'Bâtiment C',
    firstnames: list(
      'Élodie, Baptiste, Mathilde, Thierry, Camille, Gaël, Noémie, Rémi, Solène, Yves',
    ),
    lastnames: list(
      'Moreau, Lefèvre, Garnier, Delacroix, Perrin, Chevalier, Fontaine, Guérin, Hébert, Lemoine, Marchand, Noël, Poirier, Roussel, Vasseur, Béranger',
    ),
    companies: list(
      'Boulangerie *, Menuiserie * SARL, Cabinet * & Associés, Garage *, Domaine *, Transports * SAS, Librairie *, Fromagerie *, Imprimerie *, Hôtel *, Pharmacie *, Ateliers *',
    ),
  },
  {
    code: 'ES',
    language: 'spanish',
    phone: '+34 91',
    cities: [
      ['Valencia', 'Comunidad Valenciana', '460'],
      ['Sevilla', 'Andalucía', '410'],
      ['Bilbao', 'País Vasco', '480'],
      ['Zaragoza', 'Aragón', '500'],
    ],
    streets: list(
      'Calle Mayor #, Avenida del Puerto #, Plaza de la Constitución #, Calle de la Luna #',
    ),
    annex: '3º izquierda',
    firstnames: list('Lucía, Álvaro, Inés, Joaquín, Marisol, Íñigo, Nuria, Raúl, Pilar, Sergio'),
    lastnames: list(
      'Ibáñez, Navarro, Quintana, Serrano, Zamora, Bermúdez, Cabrera, Domínguez, Escribano, Figueroa, Lozano, Montero, Peñalver, Robles, Salgado, Vidal',
    ),
    companies: list(
      'Talleres * S.L., Bodegas *, Panadería *, Grupo * S.A., Construcciones * S.L., Clínica *, Librería *, Conservas *, Muebles * S.L., Asesoría *, Viveros *, Cerámicas *',
    ),
  },
  {
    code: 'IT',
    language: 'italian',
    phone: '+39 02',
    cities: [
      ['Bologna', 'Emilia-Romagna', '401'],
      ['Torino', 'Piemonte', '101'],
      ['Verona', 'Veneto', '371'],
      ['Bari', 'Puglia', '701'],
    ],
    streets: list('Via Garibaldi #, Corso Italia #, Piazza del Mercato #, Via dei Mulini #'),
    annex: 'Scala B',
    firstnames: list(
      'Chiara, Davide, Giulia, Lorenzo, Martina, Nicolò, Paola, Riccardo, Silvia, Tommaso',
    ),
    lastnames: list(
      'Ferraro, Galli, Colombo, De Santis, Bianchini, Caruso, Esposito, Fabbri, Giordano, Leone, Mancini, Orlandi, Pellegrini, Rinaldi, Sorrentino, Vitale',
    ),
    companies: list(
      'Officina * S.r.l., Pasticceria *, Cantine *, Studio *, Arredamenti * S.r.l., Tipografia *, Frantoio *, * Trasporti S.p.A., Sartoria *, Caffè *, Marmi * S.r.l., Farmacia *',
    ),
  },
  {
    code: 'NL',
    language: 'dutch',
    phone: '+31 20',
    cities: [
      ['Utrecht', 'Utrecht', '35'],
      ['Groningen', 'Groningen', '97'],
      ['Delft', 'Zuid-Holland', '26'],
    ],
    streets: list('Molenstraat #, Havenkade #, Kerkplein #, Dijkweg #'),
    annex: 't.a.v. de administratie',
    firstnames: list(
      'Femke, Joost, Marieke, Sander, Lotte, Ruben, Annelies, Thijs, Saskia, Wouter',
    ),
    lastnames: list(
      'de Vries, van Dijk, Hoekstra, Vermeulen, Kuipers, van der Meer, Brouwer, Dekker, Postma, Schouten, Timmerman, Veldkamp',
    ),
    companies: list(
      'Bakkerij *, * Bloemen B.V., * Installatietechniek, Fietsenmaker *, * Transport B.V., Drukkerij *, * Architecten, Kwekerij *, * Jachtbouw B.V., Tandartspraktijk *',
    ),
  },
  {
    code: 'SE',
    language: 'swedish',
    phone: '+46 8',
    cities: [
      ['Göteborg', 'Västra Götaland', '411 '],
      ['Umeå', 'Västerbotten', '903 '],
      ['Malmö', 'Skåne', '211 '],
    ],
    streets: list('Storgatan #, Hamngatan #, Kvarnvägen #, Björkallén #'),
    annex: '2 tr',
    firstnames: list('Åsa, Gustav, Linnea, Mikael, Sigrid, Torbjörn, Ebba, Niklas, Ylva, Örjan'),
    lastnames: list(
      'Bergström, Sjöberg, Lundqvist, Ekholm, Tegnér, Norrman, Hedlund, Wikström, Öberg, Dahlgren, Forsman, Nyström',
    ),
    companies: list(
      '* Snickeri AB, * Bageri, * Bygg AB, * Åkeri AB, * Redovisning, * Trädgård, * Marina AB, * Tryckeri, * Optik, * Fastigheter AB',
    ),
  },
  {
    code: 'PL',
    language: 'polish',
    phone: '+48 22',
    cities: [
      ['Gdańsk', 'pomorskie', '80-'],
      ['Kraków', 'małopolskie', '30-'],
      ['Łódź', 'łódzkie', '90-'],
    ],
    streets: list('ul. Długa #, ul. Ogrodowa #, al. Niepodległości #, ul. Młyńska #'),
    annex: 'lok. 7',
    firstnames: list(
      'Agnieszka, Bartosz, Dorota, Grzegorz, Kinga, Łukasz, Małgorzata, Paweł, Wioletta, Zbigniew',
    ),
    lastnames: list(
      'Wiśniewski, Dąbrowski, Zieliński, Szymański, Woźniak, Kozłowski, Jabłoński, Krawczyk, Piątek, Grabowski, Pawlak, Michalak',
    ),
    companies: list(
      '* Meble Sp. z o.o., Piekarnia *, Kancelaria *, * Transport S.A., Hurtownia *, Drukarnia *, * Budownictwo, Stolarnia *, Przychodnia *, * Okna Sp. z o.o.',
    ),
  },
  {
    code: 'TR',
    language: 'turkish',
    phone: '+90 212',
    cities: [
      ['İzmir', 'İzmir', '352'],
      ['Bursa', 'Bursa', '160'],
      ['Eskişehir', 'Eskişehir', '260'],
    ],
    streets: list('Çınar Sokak No: #, Atatürk Caddesi No: #, Liman Yolu No: #'),
    annex: 'Kat 3',
    firstnames: list('Ayşe, Burak, Çiğdem, Emre, Gülşen, İbrahim, Merve, Ömer, Şule, Tarık'),
    lastnames: list(
      'Yılmaz, Demirci, Şahin, Çelik, Öztürk, Polat, Koçak, Güneş, Erdoğdu, Tunç, Bayraktar, Sarıoğlu',
    ),
    companies: list(
      '* Tekstil A.Ş., * İnşaat Ltd. Şti., * Fırını, * Otomotiv A.Ş., * Mobilya, * Gıda San. Tic., * Matbaası, * Turizm Ltd. Şti., * Eczanesi, * Seramik A.Ş.',
    ),
  },
  {
    code: 'BR',
    language: 'portuguese',
    phone: '+55 11',
    cities: [
      ['Curitiba', 'Paraná', '800'],
      ['Recife', 'Pernambuco', '500'],
      ['Belo Horizonte', 'Minas Gerais', '301'],
    ],
    streets: list('Rua das Acácias #, Avenida Beira-Mar #, Travessa do Comércio #'),
    annex: 'Sala 12',
    firstnames: list(
      'João, Fernanda, Thiago, Luana, Caetano, Simone, Vinícius, Jussara, André, Tainá',
    ),
    lastnames: list(
      'Gonçalves, Araújo, Magalhães, Teixeira, Brandão, Siqueira, Nogueira, Falcão, Assunção, Queiroz, Rezende, Furtado',
    ),
    companies: list(
      'Padaria *, * Engenharia Ltda., Móveis * Ltda., Clínica *, * Transportes S.A., Café *, Gráfica *, Construtora *, Livraria *, * Advogados',
    ),
  },
  {
    code: 'AE',
    language: 'arabic',
    phone: '+971 4',
    cities: [
      ['دبي', 'دبي', ''],
      ['أبوظبي', 'أبوظبي', ''],
      ['الشارقة', 'الشارقة', ''],
    ],
    streets: ['شارع الميناء #', 'شارع النخيل #', 'طريق الوحدة #'],
    annex: 'الطابق الثاني',
    firstnames: ['فاطمة', 'خالد', 'مريم', 'سلطان', 'نورة', 'راشد', 'عائشة', 'يوسف'],
    lastnames: [
      'المنصوري',
      'النعيمي',
      'الهاشمي',
      'الزعابي',
      'الشامسي',
      'الكعبي',
      'المزروعي',
      'السويدي',
    ],
    companies: ['شركة * للتجارة', 'مطعم *', 'صيدلية *', 'مؤسسة * للمقاولات', 'مكتبة *', 'مجموعة *'],
  },
  {
    code: 'JP',
    language: 'japanese',
    phone: '+81 3',
    cities: [
      ['横浜市', '神奈川県', '220-'],
      ['京都市', '京都府', '600-'],
      ['札幌市', '北海道', '060-'],
    ],
    streets: ['中央#丁目', '港町#番地', '本町#丁目'],
    annex: '三階',
    firstnames: ['陽子', '健太', '美咲', '大輔', '直美', '翔', '恵子', '隆'],
    lastnames: ['山田', '佐藤', '高橋', '伊藤', '渡辺', '中村', '小林', '加藤', '吉田', '松本'],
    companies: [
      '株式会社*製作所',
      '*商店',
      '*印刷株式会社',
      '*歯科医院',
      '*工業株式会社',
      '有限会社*電機',
    ],
  },
];
