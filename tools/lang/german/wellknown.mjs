// People, places and things that everybody knows and no list has: a novel speaks of Kolumbus and of Bautzen, too.

const words = text => text.trim().split(/\s+/)

/** Names: they have any gender and take an s. */
export const FAMOUS = words(`
Aalborg Aarau Abeba Aberdeen Acapulco Accra Achill Achmatowa Adalbert Addis Adelaide Agamemnon Agra Agricola Ahrensburg Aischylos Allenstein Altdorfer Altötting Amalfi Amiens Amman Ampère Amundsen Andernach András
Antigone Apolda Apollon Apollonia Archangelsk Arles Arnim Arnstadt Assuan Aufhausen Aussig Austen Bacharach Backnang Bahia Baku Baldur Balingen Balu Balzac Barabbas Barlach Bartók Basra Batumi Baudelaire Bautzen
Beauvoir Bebel Bebra Bechstein Beckett Belarus Bellini Bellinzona Benares Benn Berlioz Bernburg Besançon Beuthen Beuys Biberach Biden Bietigheim Bitterfeld Bizet Blücher Boccaccio Bocholt Bogotá Boppard Borges
Botticelli Brasília Brentano Breschnew Brindisi Broch Brontë Bruchsal Bruckner Bruegel Bruneck Brühl Brünhild Budweis Bullerbü Burgos Böll Bückeburg Cagliari Calgary Caligula Callas Calw Camus Canterbury Capri
Caravaggio Catania Cervantes Chagall Charkiw Cherbourg Cicero Cincinnati Cleveland Cochem Coesfeld Coimbra Columbo Comersee Compostela Cook Corinth Crailsheim Cranach Crusoe Cusco Czernowitz Cádiz Cézanne Córdoba
Dalí Daressalam Debrecen Degas Deggendorf Delft Delila Delmenhorst Derrick Dickens Dickinson Diderot Diepholz Dillingen Dionysos Donaueschingen Donauwörth Donizetti Dornbirn Dorsten Droste Dubrovnik Duderstadt
Durban Dvořák Dädalus Döblin Dülmen Düren Ebay Ede Egmont Eichendorff Eichstätt Eider Eiger Einbeck Eindhoven Elbchaussee Elbing Elektra Eliot Ellwangen Elmshorn Emmendingen Enzensberger Ephesus Erding Eriwan Esau
Esbjerg Ettlingen Etzel Euripides Euskirchen Eutin Ewald Excalibur Fallingbostel Falmouth Faulkner Feldkirch Flaubert Fleming Frankenthal Freyja Fribourg Friedberg Furtwängler Füssen Gagarin Galileo Galway García
Gauguin Gauß Gaza Gdingen Gethsemane Gifhorn Giotto Gladbach Glarus Gleiwitz Gmunden Gmünd Gneisenau Goebbels Gogh Gogol Goliath Gomorra Grass Greiz Gretlin Grevenbroich Grieg Grimmelshausen Groningen Gryphius
Grünewald Guadalquivir Guericke Guevara Gulliver Györ Güstrow Haarlem Habermas Hadrian Haiger Halberstadt Halifax Hallstatt Hamsun Handke Hannibal Hardy Haribo Hawking Hawthorne Hebbel Heidegger Helmstedt Helsingör
Henni Herder Herford Hermannstadt Himmler Hiob Hobbes Hofmannsthal Holbein Honolulu Horaz Horkheimer Hoyerswerda Hudson Hume Husserl Huxley Höxter Hülshoff Ibsen Ilka Insterburg Interlaken Inverness Iphigenie
Irkutsk Ischl Iserlohn Isfahan Isonzo Ithaka Jakobikirche Janáček Jehova Jelinek Jeremia Jever Jobst Johanniskirche Jona Jüterbog Kain Kamenz Kampala Karoline Kasan Kaschau Katharinenkirche Kathmandu Kaufbeuren
Kaunas Kevelaer Khartum Kierkegaard Kingston Kipling Kiruna Kitzbühel Kitzingen Kleopatra Klimt Klopstock Knorr Kokoschka Kolberg Kollwitz Kolumbus Kriemhild Kristiansand Kufstein Kulmbach Kästner Köslin Lafayette
Lagerlöf Laibach Lancelot Laotse Lassalle Lauenburg Lazarus Leeds Lego Lemgo Lene Leni Leoben Lhasa Lidl Liebermann Liegnitz Lilienthal Limburg Limoges Lingen Livorno Ljubljana Llosa Locarno Lohengrin Loki Lublin
Lucca Ludendorff Ludwigslust Luxor Lönneberga Lörrach Lübben Lüchow Lüdenscheid Lünen Macbeth Macron Madras Magellan Maggi Maigret Manaus Mandela Manet Maradona Marat Marbach Maribor Marple Martini Matisse Meiningen
Melanchthon Melville Memmingen Menelaos Meppen Merseburg Micky Miele Milka Minneapolis Mirko Miró Molière Monet Montabaur Montaigne Monteverdi Montreux Mosbach Mossul Mostar Munch Musil Mussorgski Mykonos Málaga
Márquez Mölln Mörike Mülhausen Müntzer Müritz Naab Nabokov Nanking Nansen Napoleon Narvik Nashville Naumburg Nazareth Neruda Neuchâtel Neuruppin Neustrelitz Neuwied Newcastle Nienburg Nikolaikirche Nikosia Nimwegen
Nivea Nolde Notker Novalis Nowgorod Nîmes Nördlingen Obelix Odin Oetker Offenburg Olmütz Opitz Oppeln Orest Orléans Orpheus Osanna Oschatz Ossietzky Othello Ovid Padua Pansa Papenburg Parchim Parsifal Parzival
Pasewalk Pasternak Patras Paulo Peene Pelé Penelope Perleberg Persil Perugia Pestalozzi Petrarca Petrikirche Pinneberg Pirna Plauen Playmobil Plowdiw Plön Poe Poirot Poitiers Pregel Pretoria Priamos Pritzwalk
Prokofjew Proust Puccini Puschkin Pécs Quijote Québec Raabe Racine Raffael Rahel Rangun Ratingen Ravel Regionalexpress Remarque Rennes Renoir Rewe Rhône Ribnitz Riesa Rijeka Rimbaud Ringelnatz Rinteln Rosinante
Rossini Rothenburg Rottweil Rouen Rowling Rudolstadt Salamanca Salinger Salomo Sancho Sangerhausen Sartre Satie Scharnhorst Schelling Schiras Schmalkalden Schongau Schostakowitsch Schwedt Schwenningen Schwetzingen
Schwyz Sebastián Sedan Selenskyj Semmering Seneca Sewastopol Shackleton Sheffield Sibelius Sickingen Simson Sindbad Sinsheim Sisyphos Smetana Soest Solothurn Soltau Sondershausen Sonneberg Sorrent Speyer Spinoza
Stauffenberg Steinbeck Stendal Stendhal Sterzing Straubing Strindberg Syrakus Szeged São Tacitus Tampere Tamsin Tangermünde Tantalus Tarent Tbilissi Tchibo Telemach Temeswar Templin Teplitz Tesla Thackeray Theobald
Theresia Theseus Thomaskirche Thorn Thukydides Tieck Tiflis Tilly Toledo Tolkien Tolstoi Tolstoj Torgau Toulon Trabi Trabzon Trakl Tromsø Trossingen Tschaikowski Tschechow Turgenjew Turku Tutanchamun Tuttlingen
Twain Uckermark Uelzen Unstrut Uppsala Uschi Vaduz Valletta Valparaíso Varnhagen Vechta Velázquez Veracruz Vergil Verlaine Vermeer Vermont Vespa Vespucci Vevey Vicenza Villingen Virchow Visby Vivaldi Völklingen
Waldenburg Walser Wanne-Eickel Warna Wels Werfel Wermelskirchen Wernigerode Werther Wesel Westerland Wetzlar Whitman Windhoek Wittenberge Wittgenstein Wolfenbüttel Wolgograd Woolf Wunstorf Wupper Wurzen Yeats
Youtube Ahlers Vegesack Wattenscheid Jupp Grimma Schkeuditz Mandy Marten Hermine Ottokar Kolja Hannchen Gretje Poppinga Reents Greetsiel Metzingen Pillau Häberle Balduin Theophil Tölz
Burgi Nika Willem Hellmann Grabow Constanze Saskia Ronny Femke Gernot Eckhard Almut Liese Paulchen Malakka Carstens Oppermann Suse Susanna Koslowski Albers Uhlig Fritzsche Romeo Mercutio Tybalt Fritzlar Agathe
Ernestine Hinrik Jessen Petronella Luckau Skagen Bardowick Miesbach Möckern Corsa Dombrowski Overbeck Piontek TikTok Zadar Zakopane Zeitz Zermatt Zittau Mühlhausen Korbach Peine Zola Zugspitze Überlingen`)

/** Who lives somewhere, and what is from there: "die Bamberger", "der Bamberger Reiter". */
export const DWELLERS = words(`
Bamberger Chemnitzer Gießener Schweriner Limburger Ludwigshafener Jenaer Hallenser Flensburger Krefelder Trierer Wormser Konstanzer Ulmer Fürther Erlanger Coburger Hildesheimer Lüneburger Cuxhavener Bremerhavener
Görlitzer Cottbuser Stralsunder Greifswalder Wismarer Grazer Linzer Innsbrucker Klagenfurter Zürcher Breslauer Königsberger Brünner Budapester Lissaboner Petersburger Kiewer Odessaer Antwerpener Rotterdamer
Kopenhagener Osloer Chicagoer Schwabinger Neuköllner Altonaer Weddinger Köpenicker Charlottenburger Schöneberger Bautzener Zittauer Torgauer Gothaer Remscheider Siegener Gelsenkirchener Paderborner Detmolder
Tübinger Reutlinger Esslinger Heilbronner Pforzheimer Landshuter Allgäuer Eifeler Harzer Sylter Rügener Usedomer Helgoländer Föhrer Ellwanger`)

/** Nouns with gender and plurals, as in the rows of the dictionary's mended ones. */
export const THINGS = `Regionalexpress M Regionalexpresse/Johannisbeerwein M Johannisbeerweine/Bader M Bader/Korduan N/Wehrgehenk N Wehrgehenke/Schranne F Schrannen/Bagagewagen M Bagagewagen/Zehnthof M Zehnthöfe
Kommerzienrat M Kommerzienräte/Impromptu N Impromptus/Karbolineum N/Bora F/Vorluk N/Hollandaise F/Seilerin F Seilerinnen/Grammofon N Grammofone/Knöterich M Knöteriche/Marseillaise F/Canyon M Canyons/Saloon M Saloons
Colonel M Colonels/Lurch M Lurche/Mähre F Mähren/Oktopus M Oktopusse/Myrte F Myrten/Gladiole F Gladiolen/Petunie F Petunien/Mortadella F/Grappa m/Grappa f/Ouzo M Ouzos/Kasserole F Kasserolen/Käppi N Käppis
Kalaschnikow F Kalaschnikows/Rhinozeros N Rhinozerosse/Rondell N Rondelle/Muffel M Muffel/Flegelei F Flegeleien/Lumperei F Lumpereien/Plauderer M Plauderer/Jauchzer M Jauchzer/Nachdichtung F Nachdichtungen
Zwiesprache F/Unwissen N/Ungewitter N Ungewitter/Urgrund M Urgründe/Tweet M Tweets/Vita F Viten/Bison M Bisons/Blage F Blagen/Forke F Forken/Gams F Gamsen/Häscherin F Häscherinnen/Finsterling M Finsterlinge
Fasnacht F/Erzählband M Erzählbände/Ammer F Ammern/Beter M Beter/Bettag M Bettage/Brüller M Brüller/Buddelei F Buddeleien/Entlausung F/Frömmelei F Frömmeleien/Häkelei F Häkeleien/Irrgang M Irrgänge/Knaster M
Krabbelstube F Krabbelstuben/Massel m/Moppel M Moppel/Nachfahr M Nachfahren/Omama F Omamas/Plörre F/Poetin F Poetinnen/Schelmin F Schelminnen/Schleichpfad M Schleichpfade/Tatterich M/Urfehde F Urfehden/Waterkant F
Wohnlichkeit F/Satisfaktion F/Niednagel M Niednägel/Metropolit M Metropoliten/Musikalität F/Naherholung F/Raufer M Raufer/Schludrian M Schludriane/Schurkin F Schurkinnen/Wismut N/Äuglein N Äuglein
Züngelchen N Züngelchen/Soljanka F Soljankas/Käpten M Käptens/Koi M Kois`
